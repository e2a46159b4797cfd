// Takes the till's own native code (native/) into the Android app.
const { copyFileSync, mkdirSync, readdirSync } = require('node:fs');
const { join } = require('node:path');
const { withAppBuildGradle, withDangerousMod, withMainApplication } = require('expo/config-plugins');
const addAfter = require('./add-after.cjs');

const CODE = join(__dirname, 'native');
/** Its classes keep their package whatever the app is called in a store. */
const CLASSES = 'java/com/brimel/pos';
const PACKAGES = 'PackageList(this).packages.apply {';
const BUILD = 'android {\n';

const copyCode = (config) =>
  withDangerousMod(config, [
    'android',
    (project) => {
      const main = join(project.modRequest.platformProjectRoot, 'app/src/main');
      for (const file of readdirSync(CODE)) {
        const folder = join(main, file.endsWith('.java') ? CLASSES : 'jni');
        mkdirSync(folder, { recursive: true });
        copyFileSync(join(CODE, file), join(folder, file));
      }
      return project;
    },
  ]);

module.exports = (config) => {
  const withModules = withMainApplication(copyCode(config), (project) => {
    addAfter(project.modResults, PACKAGES, '\n          add(com.brimel.pos.TillPackage())');
    return project;
  });
  return withAppBuildGradle(withModules, (project) => {
    addAfter(project.modResults, BUILD, '    externalNativeBuild { cmake { path "src/main/jni/CMakeLists.txt" } }\n');
    return project;
  });
};
