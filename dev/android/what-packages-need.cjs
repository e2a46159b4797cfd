// What packages take for granted of the project that they are built in.
const { readFileSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { withDangerousMod, withProjectBuildGradle } = require('expo/config-plugins');
const addAfter = require('./add-after.cjs');

const VERSIONS = 'apply plugin: "expo-root-project"\n';

// Older packages count on a BuildConfig of their own, which is made only on request now, and some ask for the version to
// compile with by a name of their own.
const FOR_ALL = `
ext.compileSdk = ext.compileSdkVersion
subprojects { library ->
  library.plugins.withId('com.android.library') { library.android.buildFeatures.buildConfig = true }
}

`;

// The printer of Sunmi tills brings a class of Android's own, and finds nothing in it once it is shrunk: the app would end
// when the printer connects, and only in versions for others. Where the printer's archive names the class without bringing
// it, no such version could be built.
const RULES = '# Add any project specific keep options here:\n';
const KEPT = '-keep class android.os.SystemProperties { *; }\n-dontwarn android.os.SystemProperties\n';

module.exports = (config) => {
  const withRules = withDangerousMod(config, [
    'android',
    (project) => {
      const path = join(project.modRequest.platformProjectRoot, 'app/proguard-rules.pro');
      const file = { contents: readFileSync(path, 'utf8') };
      addAfter(file, RULES, KEPT);
      writeFileSync(path, file.contents);
      return project;
    },
  ]);
  return withProjectBuildGradle(withRules, (project) => {
    addAfter(project.modResults, VERSIONS, FOR_ALL);
    return project;
  });
};
