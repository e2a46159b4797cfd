export interface TcpTarget {
  host: string;
  port: number;
  connectTimeoutMs: number;
  /**
   * Speak TLS with a device that signed its own certificate: only with the one of this SHA-256 fingerprint, in small hex
   * digits. Null for a device that nobody has met yet: it isn't connected, but says who it is.
   */
  certificate?: string | null;
}

export interface TcpEvents {
  connected(socket: TcpSocket): void;
  received?(bytes: Uint8Array): void;
  /** The device has another certificate, with this fingerprint. Nothing was said to it, and `failed` follows. */
  stranger?(certificate: string): void;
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

export type CallerEvents = Omit<TcpEvents, 'connected' | 'stranger'>;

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
