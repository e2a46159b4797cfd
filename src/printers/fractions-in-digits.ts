/** Few printers have "½", and none all the others. A carafe is told from the next size by nothing else. */
export const fractionsInDigits = (text: string): string =>
  text.replace(/ ?([¼-¾⅐-⅞])/g, (_match, sign: string, at: number) => {
    const digits = sign.normalize('NFKD').replace('⁄', '/');
    return at === 0 ? digits : ` ${digits}`;
  });
