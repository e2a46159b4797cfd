/** What an order comes to, in a question about `work_order`. An absurd line breaks no sum of reals. */
export const ORDER_SUM = `(SELECT TOTAL(CAST(line.unit_price_cents AS REAL) * line.quantity) FROM work_order_item AS line
  LEFT JOIN work_order_item AS dish ON dish.id = line.parent_id
  WHERE line.order_id = work_order.id AND line.status <> 'deleted'
    AND (line.parent_id IS NULL OR dish.status <> 'deleted'))`;
