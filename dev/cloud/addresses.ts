/** Everything of the cloud stands below this path, so that the till's page can come from the same address. */
export const CLOUD_ROOT = '/cloud/';

export const CLOUD_PATHS = {
  graphql: `${CLOUD_ROOT}graphql`,
  signIn: `${CLOUD_ROOT}sign-in`,
  assets: `${CLOUD_ROOT}assets`,
  uploads: `${CLOUD_ROOT}uploads`,
  mqtt: `${CLOUD_ROOT}mqtt`,
};

/** What the till calls itself when somebody signs in. */
export const CLIENT_ID = 'till';

/** The back office has an origin of its own, but shares the cookies of its machine with the till's page. */
export const BACK_OFFICE_PORT = 8082;
