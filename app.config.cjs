// What changes from build to build: release.env names it all, and a build for trying things out does without.
const {
  EXPO_PUBLIC_POS_APPLICATION_ID: applicationId,
  BUILD_NUMBER: buildNumber,
  GOOGLE_MAPS_KEY: mapsKey,
  GOOGLE_SERVICES_FILE: googleServicesFile,
  PUSH_PROJECT_ID: pushProjectId,
  UPDATES_URL: updatesUrl,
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
  // New scripts fit the native code that they were made for, and no other.
  ...(updatesUrl && { updates: { url: updatesUrl }, runtimeVersion: { policy: 'nativeVersion' } }),
  extra: {
    googleMapsAndroidConfigured: Boolean(mapsKey),
    ...(pushProjectId && { eas: { projectId: pushProjectId } }),
  },
});
