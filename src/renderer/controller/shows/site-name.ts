/** The cloud service: a name, the same in every language. */
export const SITE_NAME = "Orrivane Cue";
