/** Sent back as "ERRORE …". */
export class WecRefusal extends Error {}
