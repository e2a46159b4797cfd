const { copyFileSync, mkdirSync } = require('node:fs');
const { join } = require('node:path');
const { withDangerousMod, withMainApplication } = require('expo/config-plugins');

const PACKAGES = 'PackageList(this).packages.apply {';

/** Puts a Java file from beside this one into the Android app. */
exports.addSource = (config, file) =>
  withDangerousMod(config, [
    'android',
    (project) => {
      const folder = join(
        project.modRequest.platformProjectRoot,
        'app/src/main/java',
        ...project.android.package.split('.'),
      );
      mkdirSync(folder, { recursive: true });
      copyFileSync(join(__dirname, file), join(folder, file));
      return project;
    },
  ]);

/** Has the app change the list of its native modules when it starts. */
exports.changePackages = (config, kotlin) =>
  withMainApplication(config, (project) => {
    const { contents } = project.modResults;
    if (contents.includes(kotlin)) return project;
    if (!contents.includes(PACKAGES)) throw new Error('MainApplication lists its packages in another way now');
    project.modResults.contents = contents.replace(PACKAGES, `${PACKAGES}\n          ${kotlin}`);
    return project;
  });
