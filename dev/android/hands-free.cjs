// Gives the Bluetooth module of the Android app its way to a phone.
const { copyFileSync, mkdirSync } = require('node:fs');
const { join } = require('node:path');
const { withDangerousMod, withMainApplication } = require('expo/config-plugins');

const CONNECTOR = 'HandsFreeConnector.java';
const PACKAGES = 'PackageList(this).packages.apply {';
/** The module is linked by itself, but only whoever makes it can tell it of another connector. */
const WITH_CONNECTOR = `${PACKAGES}
          removeAll { it is kjd.reactnative.bluetooth.RNBluetoothClassicPackage }
          add(kjd.reactnative.bluetooth.RNBluetoothClassicPackage.DEFAULT_BUILDER
            .withConnectorFactory("handsFree") { device, properties -> HandsFreeConnector(device, properties) }
            .build())`;

const addConnector = (config) =>
  withDangerousMod(config, [
    'android',
    (project) => {
      const folder = join(
        project.modRequest.platformProjectRoot,
        'app/src/main/java',
        ...project.android.package.split('.'),
      );
      mkdirSync(folder, { recursive: true });
      copyFileSync(join(__dirname, CONNECTOR), join(folder, CONNECTOR));
      return project;
    },
  ]);

const registerConnector = (config) =>
  withMainApplication(config, (project) => {
    const { contents } = project.modResults;
    if (contents.includes('HandsFreeConnector')) return project;
    if (!contents.includes(PACKAGES)) throw new Error('MainApplication lists its packages in another way now');
    project.modResults.contents = contents.replace(PACKAGES, WITH_CONNECTOR);
    return project;
  });

module.exports = (config) => registerConnector(addConnector(config));
