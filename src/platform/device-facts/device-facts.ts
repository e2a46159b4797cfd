/** What the device says about itself and about the installed app: null when it can't be read, empty when there is none. */
export interface DeviceFacts {
  readonly versionName: string | null;
  readonly buildNumber: string | null;
  readonly manufacturer: string | null;
  readonly brand: string | null;
  readonly model: string | null;
  /** The package name of the store that installed the app. */
  installerPackage(): Promise<string | null>;
}
