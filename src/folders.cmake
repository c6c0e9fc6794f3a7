# The folders from the bottom up, a line each, with what it builds on. Behind TESTS: what only its tests need.
host_folder(util                        fmt::fmt OpenSSL::Crypto ZLIB::ZLIB Threads::Threads)
host_folder(util/object                 util)
host_folder(util/math                   util/object)
host_folder(util/http                   util CURL::libcurl)
host_folder(util/peg                    util)
host_folder(util/image                  util/math PNG::PNG JPEG::JPEG)

host_folder(engine                      util/math)
host_folder(engine/audio                engine)
host_folder(engine/bundles              engine pugixml::pugixml)
host_folder(engine/graphics             engine util/image)
host_folder(engine/rendering            engine/graphics)
host_folder(engine/physics              engine/rendering bullet TESTS engine/bundles)
host_folder(engine/ui                   engine/rendering)

host_folder(native                      util archive xxhash)

host_folder(host                        engine pugixml::pugixml)
host_folder(host/scene                  engine/rendering)
host_folder(host/screen                 host host/scene)
host_folder(host/tasks                  host)
host_folder(host/log                    host)
host_folder(host/events                 engine TESTS engine/bundles)
host_folder(host/input                  host)
host_folder(host/lua                    host/scene host/tasks host/log host/events PkgConfig::lua TESTS bindings/host)

host_folder(files                       host/lua native)
host_folder(files/download              files util/http)
host_folder(net                         host/lua)
host_folder(assets                      files engine/bundles engine/graphics)

host_folder(ui                          host/lua host/input engine/ui engine/rendering TESTS engine/bundles)
host_folder(ui/layout                   ui files host/screen TESTS engine/bundles)
host_folder(ui/graphics                 ui/layout engine/physics)

host_folder(environment/posteffects     engine/rendering)

host_folder(game                        files net assets)
host_folder(gameutil                    game host/screen util/http ui TESTS bindings/net)

host_folder(bindings/host               host/lua)
host_folder(bindings/fixtures           bindings/host)
host_folder(bindings/util/math          bindings/host)
host_folder(bindings/engine             bindings/host engine/audio)
host_folder(bindings/engine/audio       bindings/engine TESTS engine/bundles)
host_folder(bindings/engine/graphics    bindings/engine engine/graphics TESTS bindings/util/math engine/bundles)
host_folder(bindings/engine/rendering   bindings/engine/graphics engine/rendering TESTS bindings/util/math engine/bundles)
host_folder(bindings/engine/ui          bindings/engine engine/ui)
host_folder(bindings/environment/posteffects bindings/engine/rendering environment/posteffects TESTS bindings/util/math engine/bundles)
host_folder(bindings/host/input         bindings/engine host/input)
host_folder(bindings/files              bindings/host files/download)
host_folder(bindings/net                bindings/host net TESTS gameutil)
host_folder(bindings/ui                 bindings/engine/ui ui TESTS gameutil)
host_folder(bindings/ui/layout          bindings/ui ui/layout TESTS bindings/util/math)
host_folder(bindings/assets             bindings/host assets)

get_property(modules GLOBAL PROPERTY HOST_MODULES) # all of bindings/
host_folder(app                         gameutil ${modules})
