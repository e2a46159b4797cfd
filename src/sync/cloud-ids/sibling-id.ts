/** One of 15 further ids that go with an id, the same on every device; 0 is the id itself. */
export function siblingId(id: string, place: number): string {
  if (place === 0) return id;
  const lastDigit = (parseInt(id.slice(-1), 16) + place) % 16;
  return id.slice(0, -1) + lastDigit.toString(16);
}
