import { useState, type ReactNode } from 'react';
import { SegmentedTabs } from '../../../../src/ui/pages/segmented-tabs';

/** One whole page at a time; `?sample=Vuoto` opens it where a screenshot wants it. */
export function Samples({ names, draw }: { names: string[]; draw: (name: string) => ReactNode }) {
  const [shown, setShown] = useState(new URLSearchParams(window.location.search).get('sample') ?? names[0]!);
  return (
    <>
      <SegmentedTabs tabs={names.map((name) => ({ id: name, label: name }))} value={shown} onChange={setShown} />
      {draw(shown)}
    </>
  );
}
