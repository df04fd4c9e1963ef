import {
  createOperatorHost,
  type OperatorHost,
  type OperatorHostInput,
} from "@lanternquill/shared-ui/operator-console/operator-host";
import { useLayoutEffect, useState } from "react";

/** Keeps one host for the console, and updates it with each render before the screen is painted. */
export function useOperatorHost(input: OperatorHostInput): OperatorHost {
  const [store] = useState(() => createOperatorHost(input));
  useLayoutEffect(() => store.update(input), [store, input]);
  return store.host;
}
