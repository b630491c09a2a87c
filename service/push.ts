import { hasClinic, type Session, Sessions } from "./world/people/sessions";
import type { World } from "./world/world";

/** The client's end of a connection: a real socket, or a test. */
export interface PushPeer {
  send(text: string): void;
  close(): void;
}

/** The service's side of a connection. */
export interface PushConnection {
  receive(text: string): void;
  close(): void;
}

/** The receivers of a message: all signed-in clients that match every given member. */
export interface Audience {
  chainId?: string;
  clinicId?: string;
  employeeId?: string;
  /** only connections that have joined the group */
  eventGroupId?: string;
  /** all but the device that is signed in with it */
  exceptToken?: string;
}

interface Connection {
  session: Session;
  peer: PushPeer;
  groups: Set<string>;
}

const signInEvent = "signIn";

type Listener = (data: unknown, sender: Session) => void;

/** Carries messages between the service and its signed-in clients. A frame is the JSON text of `{ event, data }`. */
export class PushHub {
  private readonly connections = new Set<Connection>();
  private readonly listeners = new Map<string, Listener[]>();

  constructor(private readonly world: World) {}

  /** Opens a connection. Its first frame must be "signIn" with a valid token, or it is closed. */
  open(peer: PushPeer): PushConnection {
    let accepted: PushConnection | undefined;
    return {
      receive: (text) => {
        if (accepted) return accepted.receive(text);
        const { event, data } = frameOf(text) ?? {};
        accepted =
          event === signInEvent ? this.accept((data as { token?: string } | undefined)?.token, peer) : undefined;
        if (!accepted) peer.close();
      },
      close: () => accepted?.close(),
    };
  }

  /** The connection of a signed-in client; undefined if the token isn't valid. */
  accept(token: string | undefined, peer: PushPeer): PushConnection | undefined {
    const session = this.world.store(Sessions).find(token);
    if (!session || !hasClinic(session)) return undefined;
    const connection: Connection = { session, peer, groups: new Set() };
    this.connections.add(connection);
    return {
      receive: (text) => this.receive(text, connection),
      close: () => this.connections.delete(connection),
    };
  }

  publish(event: string, data: unknown, to: Audience): void {
    const frame = JSON.stringify({ event, data });
    for (const connection of this.connections) {
      const { session, peer } = connection;
      if (!this.world.store(Sessions).find(session.token)) this.disconnect(session.token);
      else if (isAddressed(connection, to)) peer.send(frame);
    }
  }

  /** Calls the listener for each message that clients send with this event name. */
  on(event: string, listener: Listener): void {
    this.listeners.set(event, [...(this.listeners.get(event) ?? []), listener]);
  }

  disconnect(token: string): void {
    for (const connection of this.connections) {
      if (connection.session.token !== token) continue;
      this.connections.delete(connection);
      connection.peer.close();
    }
  }

  private receive(text: string, { session: sender, groups }: Connection): void {
    const frame = frameOf(text);
    if (typeof frame?.event !== "string") return;
    if (frame.event === "subscribe") for (const id of groupsIn(frame.data)) groups.add(id);
    if (frame.event === "unsubscribe") for (const id of groupsIn(frame.data)) groups.delete(id);
    for (const listener of this.listeners.get(frame.event) ?? []) listener(frame.data, sender);
  }
}

function frameOf(text: string): { event?: unknown; data?: unknown } | null {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}

/** The groups that a client's message names, one or several. */
function groupsIn(data: unknown): string[] {
  const { eventGroupId, eventGroupIds } = (data ?? {}) as { eventGroupId?: unknown; eventGroupIds?: unknown };
  return [eventGroupId, eventGroupIds].flat().filter((id) => typeof id === "string");
}

function isAddressed({ session: { token, clinic, employee }, groups }: Connection, to: Audience): boolean {
  return (
    token !== to.exceptToken &&
    (!to.eventGroupId || groups.has(to.eventGroupId)) &&
    (!to.chainId || to.chainId === clinic.chainId) &&
    (!to.clinicId || to.clinicId === clinic.clinicId) &&
    (!to.employeeId || to.employeeId === employee.id)
  );
}
