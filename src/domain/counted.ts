/** "1 piatto", "3 piatti" */
export const counted = (count: number, one: string, many: string): string => `${count} ${count === 1 ? one : many}`;
