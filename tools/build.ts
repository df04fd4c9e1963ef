import { buildProgram, PROGRAM_FOLDER } from "./build-program";

await buildProgram();
console.log(`Built the program into ${PROGRAM_FOLDER}.`);
