export { useDoubleTapShield } from '../../ui/kit/double-tap-shield';
