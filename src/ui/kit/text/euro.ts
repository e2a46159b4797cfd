/**
 * "€ 1.234,56", the way of lists and cards. The platform's own currency format puts the sign elsewhere and a blank
 * that never breaks.
 */
export function formatEuro(cents: number): string {
  const amount = Math.abs(cents);
  const euros = String(Math.floor(amount / 100)).replace(/\B(?=(\d{3})+$)/g, '.');
  return `${cents < 0 ? '−' : ''}€ ${euros},${String(amount % 100).padStart(2, '0')}`;
}
