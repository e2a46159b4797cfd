import { expect, it } from 'vitest';
import { apiEnvironment, buildSettings, environmentName, forgotPasswordUrl } from './env';

const DOMAIN = 'cloud.it';

it('completes what a build leaves out and drops trailing slashes, except from the API address', () => {
  const given = { CLOUD_DOMAIN: DOMAIN, API_URL: 'https://api.cloud.it/', ADMIN_URL: 'https://admin.cloud.it//' };
  expect(buildSettings({ ...given, AWS_REGION: '' })).toMatchObject({
    apiUrl: 'https://api.cloud.it/',
    adminUrl: 'https://admin.cloud.it',
    appUrl: 'https://app.dev.cloud.it',
    awsRegion: 'eu-west-1',
    cognitoClientId: '',
  });
});

it('knows the addresses of production by its domain', () => {
  const { apiUrl, appUrl, assetsUrl, adminUrl } = buildSettings({ CLOUD_DOMAIN: DOMAIN, CLOUD_STAGE: 'prod' });
  expect([apiEnvironment(apiUrl, DOMAIN), environmentName(adminUrl, DOMAIN)]).toEqual(['prod', '']);
  expect([appUrl, assetsUrl]).toEqual(['https://app.cloud.it', 'https://assets.cloud.it']);
});

it.each([
  ['https://api.cloud.it/graphql', 'prod'],
  ['https://api.cloud.it', 'prod'],
  ['https://api.dev.cloud.it/graphql', 'dev'],
  ['https://api.two-2.cloud.it', 'two-2'],
  ['https://api.a.b.cloud.it/graphql', 'local'],
  ['https://api.cloud.it:8443/graphql', 'local'],
  ['https://api.cloud.it.evil.com/graphql', 'local'],
  ['https://api.xcloud.it/graphql', 'local'],
  ['http://api.cloud.it/graphql', 'local'],
])('%s is the environment "%s"', (address, name) => {
  expect(apiEnvironment(address, DOMAIN)).toBe(name);
});

it('names the environment of the back office, except production', () => {
  const hosts = ['admin.dev.cloud.it', 'admin.demo.cloud.it', 'admin.cloud.it', 'admin.dev.cloud.it/'];
  expect(hosts.map((host) => environmentName(`https://${host}`, DOMAIN))).toEqual(['dev', 'demo', '', '']);
  expect(forgotPasswordUrl('https://admin.dev.cloud.it')).toBe('https://auth.dev.cloud.it/forgot-password');
});
