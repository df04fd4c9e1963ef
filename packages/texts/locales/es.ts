import type { Translation } from "../text-table";
import type { Texts } from "./en";

export const es: Translation<Texts> = {
  qlab: {
    linkFolder: {
      required:
        "Elija Público u otra carpeta compartida para la conexión local con QLab y actualice. No se guardan subtítulos ni credenciales de la nube.",
    },
  },
};
