/*
 * Holds the type record of the filter base, and ties a new filter to its kind and controller.
 */
#include "world/input/KZInputFilter.h"

#include "world/input/KZInputCtrl.h"

constinit TypeInfo KZInputFilter::Type{describe<KZInputFilter, Object>("KZInputFilter")};

KZInputFilter::KZInputFilter(e_InputFilter_Type kind, KZInputCtrl* ctrl) : filterType(kind), Ctrl(ctrl) {}
