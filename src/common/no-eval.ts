import * as z from "zod";

// Prevents Zod from testing whether it can create functions. The pages' security policy blocks that and reports an
// error, which the diagnostics log would record as a failure of the page. Every page or bridge with schemas must import
// this file first, because creating the first schema already runs the test.
z.config({ jitless: true });
