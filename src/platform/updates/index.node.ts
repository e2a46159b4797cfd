export { NULL_OTA_CLIENT as otaClient } from './ota-client';
