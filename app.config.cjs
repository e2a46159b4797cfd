// What changes from build to build: release.env names it all, and a build for trying things out does without.
const { relative, resolve } = require('node:path');

const {
  EXPO_PUBLIC_POS_APPLICATION_ID: applicationId,
  BUILD_NUMBER: buildNumber,
  GOOGLE_MAPS_KEY: mapsKey,
  GOOGLE_SERVICES_FILE: googleServicesFile,
  PUSH_PROJECT_ID: pushProjectId,
  UPDATES_URL: updatesUrl,
  UPDATES_CERTIFICATE: updatesCertificate,
} = process.env;

module.exports = ({ config }) => ({
  ...config,
  android: {
    ...config.android,
    ...(applicationId && { package: applicationId }),
    ...(buildNumber && { versionCode: Number(buildNumber) }),
    ...(mapsKey && { config: { googleMaps: { apiKey: mapsKey } } }),
    ...(googleServicesFile && { googleServicesFile }),
  },
  ...(updatesUrl &&
    updatesCertificate && {
      updates: {
        url: updatesUrl,
        // Whoever has the server mustn't have the tills.
        codeSigningCertificate: relative(__dirname, resolve(updatesCertificate)),
        codeSigningMetadata: { keyid: 'main', alg: 'rsa-v1_5-sha256' },
      },
      // New scripts fit the native code that they were made for, and no other.
      runtimeVersion: { policy: 'nativeVersion' },
    }),
  extra: {
    googleMapsAndroidConfigured: Boolean(mapsKey),
    ...(pushProjectId && { eas: { projectId: pushProjectId } }),
  },
});
