// `allowBackup` keeps the till's data out of the cloud, but since Android 12 not out of the copy to a new device.
const { mkdirSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { withAndroidManifest, withDangerousMod } = require('expo/config-plugins');

const PLACES = ['root', 'file', 'database', 'sharedpref', 'external'];
const DEVICE_PLACES = ['device_root', 'device_file', 'device_database', 'device_sharedpref'];
const excluded = [...PLACES, ...DEVICE_PLACES].map((place) => `    <exclude domain="${place}" path="."/>\n`).join('');
const RULES = `<?xml version="1.0" encoding="utf-8"?>
<data-extraction-rules>
  <cloud-backup>
${excluded}  </cloud-backup>
  <device-transfer>
${excluded}  </device-transfer>
</data-extraction-rules>
`;

module.exports = (config) => {
  const withRules = withDangerousMod(config, [
    'android',
    (project) => {
      const folder = join(project.modRequest.platformProjectRoot, 'app/src/main/res/xml');
      mkdirSync(folder, { recursive: true });
      writeFileSync(join(folder, 'nothing_leaves.xml'), RULES);
      return project;
    },
  ]);
  return withAndroidManifest(withRules, (project) => {
    project.modResults.manifest.application[0].$['android:dataExtractionRules'] = '@xml/nothing_leaves';
    return project;
  });
};
