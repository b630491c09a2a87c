/*
 * Connects a listener to a browser WebSocket. After the caller's own `close()` it hears of no more
 * messages and no close; an end from elsewhere, even a failed connection, reaches `onClose`.
 */
import type { HostSocket, HostSocketListener } from "../toolkit/face";

export function openSocket(url: string, listener: HostSocketListener): HostSocket {
  const socket = new WebSocket(url);
  let closed = false;
  socket.onopen = () => listener.onOpen();
  socket.onmessage = ({ data }) => {
    if (!closed) listener.onMessage(String(data));
  };
  socket.onclose = () => {
    if (!closed) listener.onClose();
  };
  return {
    send(text) {
      // The browser's `send` throws while connecting and drops text after closing; `false` reports
      // both.
      if (socket.readyState !== WebSocket.OPEN) return false;
      socket.send(text);
      return true;
    },
    close() {
      closed = true;
      socket.close();
    },
  };
}
