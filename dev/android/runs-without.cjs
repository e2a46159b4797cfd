// Whoever asks for the camera is taken to need one: the store would hide the app from every till that has none.
const { withAndroidManifest } = require('expo/config-plugins');

const OPTIONAL = ['camera', 'camera.autofocus', 'location', 'location.gps', 'location.network', 'wifi', 'bluetooth'];

module.exports = (config) =>
  withAndroidManifest(config, (project) => {
    project.modResults.manifest['uses-feature'] = OPTIONAL.map((name) => ({
      $: { 'android:name': `android.hardware.${name}`, 'android:required': 'false' },
    }));
    return project;
  });
