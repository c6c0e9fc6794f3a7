/*
 * Passes received bytes through a filter and cuts protocols from the result. Damage is thrown only
 * after the whole protocols are handed out.
 */
#include "net/ProtocolReader.h"

namespace KORV {

void ProtocolReader::add(Octets& received) {
    m_isSound = m_isSound && m_filter->Update(received);
    m_stream.append(received);
}

Ref<CommonData> ProtocolReader::next() {
    Ref<CommonData> protocol = Protocol::Decode(m_stream);
    if (protocol) return protocol;
    m_stream.Commit();
    return m_isSound ? nullptr : throw ProtocolException("the compressed stream is damaged");
}

} // namespace KORV
