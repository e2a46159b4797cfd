// Expo writes these values into the bundle where it reads the full names, so each stands here in full.
const envLocal = {
  CLOUD_DOMAIN: process.env.EXPO_PUBLIC_CLOUD_DOMAIN,
  CLOUD_STAGE: process.env.EXPO_PUBLIC_CLOUD_STAGE,
  API_URL: process.env.EXPO_PUBLIC_API_URL,
  APP_URL: process.env.EXPO_PUBLIC_APP_URL,
  ASSETS_URL: process.env.EXPO_PUBLIC_ASSETS_URL,
  ADMIN_URL: process.env.EXPO_PUBLIC_ADMIN_URL,
  AWS_REGION: process.env.EXPO_PUBLIC_AWS_REGION,
  COGNITO_POS_CLIENT_ID: process.env.EXPO_PUBLIC_COGNITO_POS_CLIENT_ID,
  SIGN_IN_URL: process.env.EXPO_PUBLIC_SIGN_IN_URL,
};

/** At a desk the cloud stands behind the page itself: its addresses are paths there, or ports of the same machine. */
function onPage(place: string): string {
  const page = globalThis.location;
  if (place.startsWith(':')) return `${page?.protocol}//${page?.hostname}${place}`;
  return place.startsWith('/') ? `${page?.origin ?? ''}${place}` : place;
}
const withoutTrailingSlash = (url: string) => onPage(url).replace(/\/+$/, '');

/** The build's settings; one that names no stage of the cloud ("prod", "demo") talks to the development environment. */
export function buildSettings(given: Partial<typeof envLocal>) {
  const cloudDomain = given.CLOUD_DOMAIN || 'brimel.test';
  const stage = given.CLOUD_STAGE || 'dev';
  const cloud = stage === 'prod' ? cloudDomain : `${stage}.${cloudDomain}`;
  const awsRegion = given.AWS_REGION || 'eu-west-1';
  return {
    cloudDomain,
    apiUrl: onPage(given.API_URL || `https://api.${cloud}/graphql`),
    appUrl: withoutTrailingSlash(given.APP_URL || `https://app.${cloud}`),
    assetsUrl: withoutTrailingSlash(given.ASSETS_URL || `https://assets.${cloud}`),
    adminUrl: withoutTrailingSlash(given.ADMIN_URL || `https://admin.${cloud}`),
    awsRegion,
    cognitoClientId: given.COGNITO_POS_CLIENT_ID || '',
    /** The user pool's address: the region's own, unless a development cloud stands in for it. */
    signInUrl: onPage(given.SIGN_IN_URL || `https://cognito-idp.${awsRegion}.amazonaws.com/`),
  };
}

export const env = buildSettings(envLocal);

/** "prod", the name of another environment of the cloud, or "local" for an address that isn't the cloud's. */
export function apiEnvironment(apiUrl = env.apiUrl, cloudDomain = env.cloudDomain): string {
  const host = /^https:\/\/([^/]+)/.exec(apiUrl)?.[1];
  if (host === `api.${cloudDomain}`) return 'prod';
  if (!host?.startsWith('api.') || !host.endsWith(`.${cloudDomain}`)) return 'local';
  const label = host.slice('api.'.length, -`.${cloudDomain}`.length);
  return /^[a-z0-9-]+$/.test(label) ? label : 'local';
}

/** What the version footer adds to the version: nothing in production. */
export function environmentName(adminUrl = env.adminUrl, cloudDomain = env.cloudDomain): 'dev' | 'demo' | '' {
  return (['dev', 'demo'] as const).find((name) => adminUrl === `https://admin.${name}.${cloudDomain}`) ?? '';
}

export function forgotPasswordUrl(adminUrl = env.adminUrl): string {
  return `${adminUrl.replace('//admin.', '//auth.')}/forgot-password`;
}
