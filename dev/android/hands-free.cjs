// Gives the Bluetooth module of the Android app its way to a phone.
const { addSource, changePackages } = require('./add-to-app.cjs');

/** The module is linked by itself, but only whoever makes it can tell it of another connector. */
const WITH_CONNECTOR = `removeAll { it is kjd.reactnative.bluetooth.RNBluetoothClassicPackage }
          add(kjd.reactnative.bluetooth.RNBluetoothClassicPackage.DEFAULT_BUILDER
            .withConnectorFactory("handsFree") { device, properties -> HandsFreeConnector(device, properties) }
            .build())`;

module.exports = (config) => changePackages(addSource(config, 'HandsFreeConnector.java'), WITH_CONNECTOR);
