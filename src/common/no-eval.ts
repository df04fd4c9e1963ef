import * as z from "zod";

// The pages' security policy forbids scripts made from text. The validators would only try, but even that
// leaves an error in the page's console, which the diagnostics log takes for a failure of the page. A page
// or bridge that validates imports this file first: the first schema already tries.
z.config({ jitless: true });
