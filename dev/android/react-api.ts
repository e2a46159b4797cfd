import { readFileSync } from 'node:fs';

interface Member {
  /** "public static final". */
  words: string;
  isMethod: boolean;
  name: string;
  /** As class files write types: "(Ljava/lang/String;)V". */
  type: string;
}

export interface ApiClass {
  words: string;
  name: string;
  parents: string[];
  members: Member[];
}

const WRITTEN = 'node_modules/react-native/ReactAndroid/api/ReactAndroid.api';

/** All that React Native offers to native code, as it writes it down itself. */
export const REACT_API: readonly ApiClass[] = Array.from(
  readFileSync(WRITTEN, 'utf8').matchAll(/^([^\n\t]*)class (\S+)(?: : ([^\n]*))? \{\n(.*?)^\}/gms),
  ([, words = '', name = '', parents, body = '']) => ({
    words,
    name,
    parents: parents?.split(', ') ?? [],
    members: Array.from(body.matchAll(/^\t(.*?)(fun|field) (\S+) (\S+)$/gm), ([, has = '', kind, member, type]) => ({
      words: has,
      isMethod: kind === 'fun',
      name: member!,
      type: type!,
    })),
  }),
);
