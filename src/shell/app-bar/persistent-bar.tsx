import type { ReactNode } from 'react';
import { useBarSources } from '../../accounts/bar/bar-sources';
import { useFrontOptions, useFrontRoute } from '../../ui/navigation/front-route';
import { AppBar } from './app-bar';

/** The one bar above every screen, bound to the one in front. */
export function PersistentBar({ status }: { status: ReactNode }) {
  const { kind, ...usual } = useFrontRoute();
  const { title = usual.title, barContext = usual.context, barOnHeadingPress, headerRight } = useFrontOptions();
  const place = useBarSources()?.context;
  const canGoBack = kind === 'secondary';
  return (
    <AppBar
      leading={canGoBack ? 'back' : 'menu'}
      title={title}
      context={canGoBack ? barContext : place}
      onHeadingPress={barOnHeadingPress}
      actions={headerRight?.({ canGoBack })}
      status={status}
    />
  );
}
