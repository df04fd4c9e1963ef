// The window tests run the program as it is built for users.
import { buildProgram } from "../../tools/build-program";

export default async function setup(): Promise<void> {
  await buildProgram();
}
