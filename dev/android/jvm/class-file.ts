import type { ApiClass } from '../react-api';

const JAVA_8 = 52;
const ACCESS = {
  public: 1,
  protected: 4,
  static: 8,
  final: 0x10,
  interface: 0x200,
  abstract: 0x400,
  synthetic: 0x1000,
  annotation: 0x2000,
};
const ACC_SUPER = 0x20;
const ACC_ENUM = 0x4000;

const accessOf = (words: string) =>
  words.split(' ').reduce((flags, word) => flags | (ACCESS[word as keyof typeof ACCESS] ?? 0), 0);

const u2 = (...numbers: number[]) => Buffer.from(numbers.flatMap((number) => [number >> 8, number & 0xff]));
const u4 = (number: number) => u2(number >>> 16, number & 0xffff);
const listOf = (items: Buffer[]) => Buffer.concat([u2(items.length), ...items]);

/** What a compiler needs of a class: its members, and nothing of what they do. `all` are the classes around it. */
export function classFile(made: ApiClass, all: ReadonlyMap<string, ApiClass>): Buffer {
  const constants: Buffer[] = [];
  const known = new Map<string, number>();
  function constant(key: string, bytes: () => Buffer): number {
    if (!known.has(key)) {
      const written = bytes();
      known.set(key, constants.push(written));
    }
    return known.get(key)!;
  }
  const text = (value: string) =>
    constant(`text ${value}`, () =>
      Buffer.concat([Buffer.from([1]), u2(Buffer.byteLength(value)), Buffer.from(value)]),
    );
  const type = (name: string) => constant(`class ${name}`, () => Buffer.concat([Buffer.from([7]), u2(text(name))]));

  const isInterface = (name: string) =>
    all.get(name)?.words.includes('interface') ?? /Callback|Listener|Runnable/.test(name);
  const above = made.parents.find((parent) => !isInterface(parent)) ?? 'java/lang/Object';
  const interfaces = made.parents.filter((parent) => parent !== above);

  const isEnum = above === 'java/lang/Enum';
  const constantOf = (descriptor: string) => (isEnum && descriptor === `L${made.name};` ? ACC_ENUM : 0);

  const attribute = (name: string, content: Buffer) => Buffer.concat([u2(text(name)), u4(content.length), content]);
  /** Whoever uses an annotation may leave out what it says. */
  const mayBeLeftOut = () => attribute('AnnotationDefault', Buffer.concat([Buffer.from('s'), u2(text(''))]));
  const ownAttributes = made.words.includes('annotation') ? () => listOf([mayBeLeftOut()]) : () => listOf([]);
  const members = (isMethod: boolean) =>
    listOf(
      made.members
        .filter((member) => member.isMethod === isMethod)
        .map(({ words, name, type: descriptor }) =>
          Buffer.concat([u2(accessOf(words) | constantOf(descriptor), text(name), text(descriptor)), ownAttributes()]),
        ),
    );
  /** Classes within classes are found by this list alone. */
  const nested = [...all.values()]
    .map(({ name, words }) => ({ name, words, outer: name.slice(0, name.lastIndexOf('$')) }))
    .filter(({ name, outer }) => name.includes('$') && [name, outer].includes(made.name))
    .map(({ name, words, outer }) =>
      u2(type(name), type(outer), text(name.slice(outer.length + 1)), accessOf(words) | ACCESS.static),
    );

  const body = [
    u2(
      accessOf(made.words) | (isInterface(made.name) ? 0 : ACC_SUPER) | (isEnum ? ACC_ENUM : 0),
      type(made.name),
      type(above),
    ),
    listOf(interfaces.map((name) => u2(type(name)))),
    members(false),
    members(true),
    listOf([attribute('InnerClasses', listOf(nested))]),
  ];
  return Buffer.concat([u4(0xcafebabe), u2(0, JAVA_8, constants.length + 1), ...constants, ...body]);
}
