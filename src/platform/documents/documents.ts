/** Deletes a folder of the app's private documents with everything in it. One that isn't there is no failure. */
export type DeleteFolder = (name: string) => Promise<void>;

/** Deletes what the camera and others have left in passing places: none of it is needed again. */
export type ClearCaches = () => Promise<void>;

export interface StoredFile {
  /** By it the file is found again, also after a restart. */
  uri: string;
  /** In bytes. */
  size: number;
}

export interface FormFile {
  uri: string;
  /** What the receiver is told of its name and kind. */
  name: string;
  contentType: string;
}

export interface FormPost {
  url: string;
  fields: readonly { name: string; value: string }[];
  /** Follows the fields, as the part "file". */
  file: FormFile;
  timeoutMs: number;
}

/** Files in folders of the app's private documents. A folder is made when its first file comes. */
export interface DocumentFiles {
  /**
   * The source may be whatever a camera answers: the address of a file or, in a browser, of data. It is gone afterwards,
   * also when it couldn't be kept.
   */
  moveInto(folder: string, name: string, source: string): Promise<StoredFile>;
  writeBase64(folder: string, name: string, base64: string): Promise<StoredFile>;
  /** Fails when nobody can tell. */
  exists(uri: string): Promise<boolean>;
  /** One that isn't there is no failure. */
  delete(uri: string): Promise<void>;
  /**
   * Sends a file from where it lies, without any header of the till's: the receiver is another house. Answers the HTTP
   * status, whatever it is, and fails when none came.
   */
  postForm(post: FormPost): Promise<number>;
}
