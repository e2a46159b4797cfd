/** Where anybody can load a stored asset; a key that is already an address stays as it is. */
export const assetPublicUrl = (key: string, baseAddress: string) =>
  /^https?:\/\//i.test(key)
    ? key
    : `${baseAddress.replace(/\/+$/, '')}/${key.replace(/^public\//, '').replace(/^\/+/, '')}`;
