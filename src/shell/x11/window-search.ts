import type { XServer } from "./x-server";

const SEARCH_MS = 5_000;

/** Finds the window that a process is about to open. Resolves to null if it opens none in time. */
export function findWindowOf(processId: number, server: XServer): Promise<number | null> {
  return new Promise((resolve) => {
    const finish = (window: number | null) => {
      clearTimeout(timer);
      stopListening();
      resolve(window);
    };
    const search = async () => {
      for (const window of await server.numbers(server.root, "_NET_CLIENT_LIST")) {
        const [owner] = await server.numbers(window, "_NET_WM_PID").catch(() => []);
        if (owner === processId) finish(window);
      }
    };
    const timer = setTimeout(() => finish(null), SEARCH_MS);
    timer.unref();
    const stopListening = server.on("event", ({ name, atom }) => {
      if (name === "PropertyNotify" && atom === server.atoms._NET_CLIENT_LIST)
        search().catch(() => undefined);
    });
  });
}
