import { useEffect, useState } from 'react';
import { dateOnlyFromDate } from '../utils/dateUtils';

const CHECK_MS = 60_000;

/** The local day as `YYYY-MM-DD`, also in a window that stays open over midnight. */
export function useToday(): string {
  const [today, setToday] = useState(readToday);
  useEffect(() => {
    const timer = setInterval(() => setToday(readToday()), CHECK_MS);
    return () => clearInterval(timer);
  }, []);
  return today;
}

const readToday = () => dateOnlyFromDate(new Date());
