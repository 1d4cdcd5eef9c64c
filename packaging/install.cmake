# What "cmake --install" puts where, and the Debian package that CPack makes of it.
include(GNUInstallDirs)

# The program finds its libraries relative to itself, so the installed folder may lie anywhere.
set(libraries runtime core print xls forms ${windows})
# Right below lib, CPack would take them for public ones and call ldconfig.
cmake_path(SET library_folder NORMALIZE lib/${CMAKE_LIBRARY_ARCHITECTURE}/granaria)
file(RELATIVE_PATH bin_to_lib ${CMAKE_INSTALL_FULL_BINDIR} ${CMAKE_INSTALL_PREFIX}/${library_folder})
set_target_properties(granaria PROPERTIES INSTALL_RPATH $ORIGIN/${bin_to_lib})
set_target_properties(${libraries} PROPERTIES INSTALL_RPATH $ORIGIN)
set_property(TARGET granaria ${libraries} APPEND PROPERTY LINK_OPTIONS $<$<CONFIG:Release>:LINKER:-z,now>)

install(TARGETS granaria ${libraries} LIBRARY DESTINATION ${library_folder})
install(FILES packaging/granaria.desktop DESTINATION ${CMAKE_INSTALL_DATADIR}/applications)
install(FILES resources/pictures/granaria.svg DESTINATION ${CMAKE_INSTALL_DATADIR}/icons/hicolor/scalable/apps)

set(CPACK_GENERATOR DEB)
set(CPACK_STRIP_FILES ON)
set(CPACK_PACKAGE_CONTACT "The granaria maintainers <maintainers@granaria.invalid>"
    CACHE STRING "Who answers for the package")
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY "bookkeeping for a grain company")
set(CPACK_PACKAGE_DESCRIPTION "Purchases, sales, stock, deposits, production and money accounts, with the
bills, lists and workbooks that follow from them. The user interface is
Simplified Chinese.")
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_DEBIAN_PACKAGE_SECTION misc)
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)
# dpkg-shlibdeps sees only what is linked. Qt loads these while it runs: SVG pictures, its Chinese texts, a font.
set(CPACK_DEBIAN_PACKAGE_DEPENDS "libqt6svg6, qt6-translations-l10n, fonts-wqy-microhei | fonts-noto-cjk")
string(APPEND CPACK_DEBIAN_PACKAGE_DEPENDS ", qt6-svg-plugins | libqt6svg6 (<< 6.7.2-5~)")
# Nor does it see which SQL the program speaks.
string(APPEND CPACK_DEBIAN_PACKAGE_DEPENDS ", libsqlite3-0 (>= 3.40)")
set(CPACK_DEBIAN_PACKAGE_RECOMMENDS "fcitx5-frontend-qt6 | ibus")

# Debian wants these compressed, and without a time stamp.
function(install_compressed source name folder)
    set(copy ${CMAKE_BINARY_DIR}/${name})
    configure_file(${source} ${copy} @ONLY)
    execute_process(COMMAND gzip -9nf ${copy} COMMAND_ERROR_IS_FATAL ANY)
    install(FILES ${copy}.gz DESTINATION ${folder})
endfunction()
install_compressed(packaging/granaria.1 granaria.1 ${CMAKE_INSTALL_MANDIR}/man1)
install_compressed(packaging/changelog.in changelog ${CMAKE_INSTALL_DOCDIR})
include(CPack)
