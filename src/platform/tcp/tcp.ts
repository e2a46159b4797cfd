export interface TcpTarget {
  host: string;
  port: number;
  connectTimeoutMs: number;
  /** Speak TLS, and take the certificate that the device signed itself. Only for a device known by its address. */
  selfSigned?: boolean;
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
  /** Nothing more to send. What the other side still says is heard, but not over TLS. */
  end(): void;
  destroy(): void;
}

/** Never throws: whatever goes wrong comes as `failed`, and no event comes before the socket is answered. */
export type OpenTcp = (target: TcpTarget, on: TcpEvents) => TcpSocket;

export type CallerEvents = Omit<TcpEvents, 'connected'>;

export interface TcpServerEvents {
  /** Says on which port: asked for port 0, the device takes a free one. */
  listening?(port: number): void;
  /** Somebody has connected. Answers who hears what they say. */
  accepted(caller: TcpSocket): CallerEvents;
  /** Nobody is heard any more, or could be from the start. */
  failed(error: Error): void;
}

export interface TcpServer {
  /** Who is connected stays. Resolves when the port is free again. */
  close(): Promise<void>;
}

/** Never throws, as `OpenTcp`. */
export type ListenTcp = (port: number, on: TcpServerEvents) => TcpServer;
