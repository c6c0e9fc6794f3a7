#include "net/ProtocolReader.h"

namespace KORV {

void ProtocolReader::receive(Octets& received, std::vector<Ref<CommonData>>& protocols) {
    const bool isSound = m_filter->Update(received);
    m_stream.append(received);
    while (Ref<CommonData> protocol = Protocol::Decode(m_stream)) protocols.push_back(std::move(protocol));
    m_stream.Commit();
    if (!isSound) throw ProtocolException("the compressed stream is damaged");
}

} // namespace KORV
