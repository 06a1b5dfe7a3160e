import { useEffect, useState } from 'react';
import { motion } from './motionPreference';

export { motion };

/** Whether the system asks for less movement. `initial` holds until it has answered. */
export function useReducedMotion(initial = false): boolean {
  const [reduced, setReduced] = useState(initial);
  useEffect(() => {
    let waiting = true;
    const tell = (value: boolean) => {
      waiting = false;
      setReduced(value);
    };
    const stop = motion.subscribe(tell);
    motion.reduced().then(
      (value) => {
        if (waiting) tell(value);
      },
      () => {},
    );
    return () => {
      waiting = false;
      stop();
    };
  }, []);
  return reduced;
}
