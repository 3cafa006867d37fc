# What an installed program consists of, and where it lies: cmake --install and tools/package go by it.

file(READ "${CMAKE_SOURCE_DIR}/resources/Info.json" info)
string(JSON version GET "${info}" CFBundleShortVersionString)
set(sign "${CMAKE_SOURCE_DIR}/resources/sign")

install(TARGETS vantile vantile-backend vantile-thumbnailer vantile-preview RUNTIME DESTINATION bin)
install(DIRECTORY resources DESTINATION share/vantile)
install(DIRECTORY tools/backend/data/ DESTINATION share/vantile/catalogue)
# Who made the photos, and under which licences.
install(FILES tools/backend/README.md tools/backend/GPL-2.txt tools/backend/LGPL-3.txt
  DESTINATION share/vantile/catalogue)
install(FILES "${sign}/vantile.desktop" "${sign}/vantile.preview.desktop" DESTINATION share/applications)
install(FILES "${sign}/vantile.thumbnailer" DESTINATION share/thumbnailers)
install(FILES "${sign}/vantile.svg" DESTINATION share/icons/hicolor/scalable/apps)
install(FILES "${sign}/vantile.xml" DESTINATION share/mime/packages)
# Where tools/speech has built it.
install(DIRECTORY build/listener/ DESTINATION lib/vantile/listener USE_SOURCE_PERMISSIONS OPTIONAL)

set(CPACK_GENERATOR DEB)
set(CPACK_PACKAGE_NAME vantile)
set(CPACK_PACKAGE_VERSION "${version}")
set(CPACK_PACKAGE_CONTACT "Vantile")
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY "Animated stories, short videos and images")
set(CPACK_PACKAGING_INSTALL_PREFIX /usr)
set(CPACK_OUTPUT_FILE_PREFIX "${CMAKE_SOURCE_DIR}/build")
set(CPACK_STRIP_FILES ON)
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_DEBIAN_PACKAGE_SECTION graphics)
set(CPACK_DEBIAN_COMPRESSION_TYPE zstd)
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)
# The engine for captions brings libraries of its own.
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS_PRIVATE_DIRS "${CMAKE_SOURCE_DIR}/build/listener")
# What no library names: it is looked for while the program runs.
set(CPACK_DEBIAN_PACKAGE_DEPENDS
  "ca-certificates, espeak-ng, libsecret-1-0, pocketsphinx-en-us, qt6-wayland, shared-mime-info, xdg-utils")
include(CPack)
