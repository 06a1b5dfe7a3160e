export type Clock = ReturnType<typeof createClock>;

/** The server's time. Someone at this machine can move it, to see tomorrow without waiting for it; it runs on from there. */
export function createClock(realTime: () => number) {
  let ahead = 0;
  return {
    now: () => realTime() + ahead,
    moveTo(time: number) {
      ahead = time - realTime();
    },
  };
}
