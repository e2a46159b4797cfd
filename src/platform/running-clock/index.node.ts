export { runningClock } from './index.web';
