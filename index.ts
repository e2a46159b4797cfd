import './src/platform/engine';
import './src/app/entry';
