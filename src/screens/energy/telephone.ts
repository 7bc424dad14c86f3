/** Formats a hotline of ten digits: 400-881-6968. */
export const formatHotline = (tel: string) => tel.replace(/\D/g, '').replace(/^(\d{3})(\d{3})(\d{4})$/, '$1-$2-$3');
