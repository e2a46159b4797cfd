/** The house number ends the line, after a blank or a comma: 10, 10b, 10/B, 5 / 3. */
const WITH_HOUSE_NUMBER = /^(.*?[^\s,])[\s,]+(\d+\s?[a-z]?(?:\/\s?[a-z\d]+)?)$/is;

export function splitStreetAndHouseNumber(line: string): { street: string; houseNumber: string | null } {
  const address = line.trim();
  const [, street, houseNumber] = WITH_HOUSE_NUMBER.exec(address) ?? [];
  if (!street || !houseNumber) return { street: address, houseNumber: null };
  return { street, houseNumber: houseNumber.replace(/\s/g, '') };
}
