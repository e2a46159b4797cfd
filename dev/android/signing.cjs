// A release carries the key of whoever publishes it. The template's is public: with it anybody could make an "update" that
// reads the till's data.
const { withAppBuildGradle } = require('expo/config-plugins');

const TEMPLATE = /(release \{[^}]*?)signingConfig signingConfigs\.debug/;
const SIGNING = 'signingConfigs {\n';

const OWN_KEY = `        release {
            def key = System.getenv('SIGNING_KEY_FILE')
            if (key) {
                storeFile file(key)
                storePassword System.getenv('SIGNING_KEY_PASSWORD')
                keyAlias System.getenv('SIGNING_KEY_ALIAS')
                keyPassword System.getenv('SIGNING_KEY_PASSWORD')
            }
        }
`;

const REFUSAL = `
tasks.matching { it.name == 'preReleaseBuild' }.configureEach {
    doFirst {
        if (!System.getenv('SIGNING_KEY_FILE')) {
            throw new GradleException('Una versione da installare vuole la chiave di chi la pubblica: si fa con «npm run release».')
        }
    }
}
`;

module.exports = (config) =>
  withAppBuildGradle(config, (project) => {
    const { contents } = project.modResults;
    if (contents.includes(OWN_KEY)) return project;
    if (!TEMPLATE.test(contents) || !contents.includes(SIGNING))
      throw new Error('The app is signed in another way now');
    project.modResults.contents =
      contents.replace(TEMPLATE, '$1signingConfig signingConfigs.release').replace(SIGNING, SIGNING + OWN_KEY) +
      REFUSAL;
    return project;
  });
