export interface ChoiceItem {
  key: string;
  label: string;
}

export function searchChoices(choices: readonly ChoiceItem[], search: string): readonly ChoiceItem[] {
  const wanted = search.trim().toLowerCase();
  return wanted ? choices.filter(({ label }) => label.toLowerCase().includes(wanted)) : choices;
}
