const { withAndroidManifest } = require('expo/config-plugins');

/** The fiscal printers and card terminals of a restaurant's own network know no other than plain HTTP. */
module.exports = (config) =>
  withAndroidManifest(config, (project) => {
    project.modResults.manifest.application[0].$['android:usesCleartextTraffic'] = 'true';
    return project;
  });
