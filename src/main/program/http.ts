/**
 * The functions of Node.js's HTTP module. Importing that module directly also loads the client behind `fetch`, which
 * would delay every start of the program by 40 ms.
 */
export const { createServer, get } = process.getBuiltinModule("node:http");
