/** A product code such as "BAR-TIR-0K3F". */
export function generatePlu(productName: string, prefix: string): string {
  const letters = productName.toUpperCase().replace(/[^A-Z]/g, '');
  const number = Math.floor(Math.random() * 36 ** 4);
  return `${prefix}-${letters.slice(0, 3).padEnd(3, 'X')}-${number.toString(36).toUpperCase().padStart(4, '0')}`;
}
