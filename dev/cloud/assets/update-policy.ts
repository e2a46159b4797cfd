import type { FileRecord } from '../files/records';

/** Which builds of the till are current and which are still allowed: all of them. */
const EVERY_BUILD = { currentVersionCode: 0, minRequiredVersionCode: 0 };

/** The file by which tills know whether they are out of date; whoever puts another one in its place publishes it. */
export function updatePolicy(thresholds = EVERY_BUILD): FileRecord {
  const policy = { ...thresholds, apkDownloadUrl: 'https://assets.brimel.test/pos/till.apk' };
  const content = new TextEncoder().encode(JSON.stringify(policy));
  return {
    id: 'pos/app-update-config.json',
    contentType: 'application/json',
    size: content.length,
    uploadToken: '',
    uploadUntil: 0,
    content,
  };
}
