import { AppRegistry } from 'react-native';
import { CUSTOMER_DISPLAY_COMPONENT, type CustomerDisplay } from './customer-display';

/** Adding "?display=1280" to the till's address gives it a guests' screen of that width. */
const WIDTH = Number(new URLSearchParams(window.location.search).get('display'));
const HEIGHT_OF_WIDTH = 10 / 16;
/** Of the till's window. */
const SHARE = 0.25;

/** Lies small over a corner of the till and of its windows, and lets every tap through. */
function openFrame(): HTMLElement {
  const frame = document.createElement('div');
  frame.setAttribute('aria-label', 'Schermo dei clienti');
  Object.assign(frame.style, {
    position: 'fixed',
    left: '0',
    bottom: '0',
    zIndex: '10000',
    display: 'flex',
    width: `${WIDTH}px`,
    height: `${WIDTH * HEIGHT_OF_WIDTH}px`,
    transform: `scale(${(window.innerWidth * SHARE) / WIDTH})`,
    transformOrigin: 'bottom left',
    outline: '4px solid #1C252E',
    pointerEvents: 'none',
  });
  return document.body.appendChild(frame);
}

let isOpen = false;

export const customerDisplayDevice: CustomerDisplay = {
  start() {
    if (isOpen || !(WIDTH > 0)) return;
    isOpen = true;
    AppRegistry.runApplication(CUSTOMER_DISPLAY_COMPONENT, { initialProps: {}, rootTag: openFrame() as never });
  },
};
