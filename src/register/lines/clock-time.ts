export { atTime, clockTime } from '../../domain/time/clock-time';
