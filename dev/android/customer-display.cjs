// Gives the Android app the screen on the guests' side of the till.
const { addSource, changePackages } = require('./add-to-app.cjs');

module.exports = (config) =>
  changePackages(addSource(config, 'CustomerDisplay.java'), 'add(CustomerDisplay.Package())');
