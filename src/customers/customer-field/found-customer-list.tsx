import { useMovedRowsShield } from '../../ui/kit/double-tap-shield';
import { Row } from '../../ui/kit/layout/row';
import { PosText } from '../../ui/kit/text/pos-text';
import { useDrawnRows } from '../../ui/kit/use-drawn-rows';
import type { FoundCustomers } from '../search/use-customer-search';
import { FoundCustomer, type FoundCustomerProps } from './found-customer';

export interface FoundCustomerListProps extends Omit<FoundCustomerProps, 'customer' | 'query' | 'shield'> {
  found: FoundCustomers;
}

/** Whom one search has found. */
export function FoundCustomerList({ found, ...row }: FoundCustomerListProps) {
  // Whoever aims at a name must not choose the one that the next letter, or another till, has put in its place.
  const shieldOf = useMovedRowsShield(found.rows.map(({ id }) => id));
  return found.needsQuery ? null : <Found key={found.query} {...{ found, shieldOf, ...row }} />;
}

type FoundProps = FoundCustomerListProps & { shieldOf: ReturnType<typeof useMovedRowsShield> };

function Found({ found: { query, rows, truncatedCount }, shieldOf, ...row }: FoundProps) {
  const drawn = useDrawnRows(rows);
  if (rows.length === 0) return <PosText tone="muted">Nessun cliente con questo nome su questa cassa.</PosText>;
  return (
    <>
      <Row wrap>
        {drawn.map((customer) => (
          <FoundCustomer key={customer.id} customer={customer} query={query} shield={shieldOf(customer.id)} {...row} />
        ))}
      </Row>
      {truncatedCount > 0 && (
        <PosText variant="caption" tone="muted">
          {`E altri ${truncatedCount}: scrivi qualcosa in più per restringere la ricerca.`}
        </PosText>
      )}
    </>
  );
}
