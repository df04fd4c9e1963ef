/** Name of the cloud service's website. Not translated. */
export const SITE_NAME = "Orrivane Cue";
