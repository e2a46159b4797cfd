export interface TcpTarget {
  host: string;
  port: number;
  connectTimeoutMs: number;
}

export interface TcpEvents {
  connected(socket: TcpSocket): void;
  received?(bytes: Uint8Array): void;
  failed(error: Error): void;
  /** Comes last, after a failure too. */
  closed(): void;
}

export interface TcpSocket {
  /** Only once connected. `written` hears when the bytes are on their way. */
  write(bytes: Uint8Array, written: (error: Error | null) => void): void;
  /** Nothing more to send. Android then hears nothing more either: whoever waits for an answer doesn't call it. */
  end(): void;
  destroy(): void;
}

/** Never throws: whatever goes wrong comes as `failed`, and no event comes before the socket is answered. */
export type OpenTcp = (target: TcpTarget, on: TcpEvents) => TcpSocket;
