/** Resolves to false if the promise hasn't settled within the limit. */
export async function waitForPromiseWithin(promise: Promise<unknown>, limitMs: number): Promise<boolean> {
  const isSettled = () => true;
  let timer: NodeJS.Timeout | undefined;
  const timeOut = new Promise<boolean>((resolve) => {
    timer = setTimeout(() => resolve(false), limitMs);
  });
  try {
    return await Promise.race([promise.then(isSettled, isSettled), timeOut]);
  } finally {
    clearTimeout(timer);
  }
}
