import type { Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export type CameraFacing = 'back' | 'front';
export type CodeFormat = 'qr-code' | 'code-128' | 'code-39';

export interface Camera {
  /** What this device has, the one that looks away from its user first. */
  findCameras(): Promise<readonly CameraFacing[]>;
  /** Asks the user, unless they have answered already. */
  requestPermission(): Promise<boolean>;
  /** Opens the settings where the permission is given; null where there are none to open. */
  openSettings: (() => Promise<void>) | null;
}

export interface CameraPreviewProps {
  ref?: Ref<CameraShutter>;
  facing: CameraFacing;
  /** The codes to read; none for photos alone. */
  formats?: readonly CodeFormat[];
  /** Told again and again of a code that stays in sight. */
  onCode?(text: string): void;
  /** There is no picture. */
  onFailed(error: unknown): void;
  /** There is a picture, but no code can be read in it. */
  onReadingFailed?(error: unknown): void;
  style?: StyleProp<ViewStyle>;
}

export interface CameraShutter {
  /** Answers the address of a JPEG, which lasts no longer than the app runs. */
  takePhoto(): Promise<string>;
}
