export { noSunmiPrinter as sunmiPrinter } from './no-sunmi-printer';
