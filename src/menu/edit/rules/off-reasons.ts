// Why the menu can't be changed at this moment.

export const OFFLINE = 'Serve la rete';
export const AT_WORK = 'Operazione in corso';
export const SAVING = 'Salvataggio in corso';
export const PRODUCTS_UNREAD = 'Elenco dei prodotti non ancora letto';
export const PRICES_UNREAD = 'Listino del canale non ancora letto';
