type ServerDateListener = (dateHeader: string | null) => void;

let listener: ServerDateListener = () => {};

/** The one listener hears the "Date" header of every answer of the cloud, or that it had none. */
export function hearServerDates(listen: ServerDateListener): void {
  listener = listen;
}

export const tellServerDate: ServerDateListener = (dateHeader) => listener(dateHeader);
