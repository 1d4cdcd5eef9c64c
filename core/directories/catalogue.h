#pragma once
// Upkeep of the product catalogue and of the barcodes, which repeat their product's attributes.
#include "core/directories/names.h"
#include "runtime/datawindow/datastore.h"

/// Categories, units and colours that products have are offered from now on.
void list_catalogue_names();

/// A line says "--" where its product has no such attribute.
value as_on_a_line(const value &attribute);

/// A product's stock lies apart for each text of these columns.
inline const QStringList stock_attributes{"splb", "spbh", "ggxh", "spys"};
inline const QStringList attribute_captions{"分类", "货号", "规格", "颜色"};

/// Whether this text of an attribute says that the product has none.
inline bool is_none(const QString &attribute) { return QStringList{"", "/", "--"}.contains(attribute); }

/// An attribute that was just typed as none says "--", unless saved lines of the product say "/".
void say_none(datastore &rows, int row, const QString &typed_column);

/// Whether a saved line of the product has this value in the column.
bool is_on_bills(const value &spmc, const QString &column, const value &attribute);

/// Stock is kept apart by category, number, size and colour. The captions of those that are changed in these unsaved
/// rows of the catalogue while lines of the product still bear the old value.
QStringList changed_attributes_on_bills(const datastore &products);

/// Before such rows are saved, in the same unit of work and after a rename: gives the new values to whatever of the
/// product bears the old ones. A line with any other value is a variant of its own and keeps it.
void pass_on_attributes(const datastore &products, rename_reach reach);

bool has_recipe(const QString &spmcfl);

/// The idbh that puts a new product at the catalogue's end.
int next_catalogue_position();

/// Keeps the oldest product of each name, fills what is null and numbers the rows. Where a "/" stands for none, bills,
/// barcodes and recipes change with the catalogue. Returns how many products were deleted.
int clean_catalogue();

/// Fills what is null and numbers the rows; deletes none.
void clean_barcodes();

/// The first barcode that is stored more than once, or null.
value first_doubled_barcode();

/// Gives a barcode row the attributes of the product that it names. False: no such product.
bool copy_product_attributes(datastore &barcodes, int row);
/// Sets those attributes to "--" and 0.
void clear_product_attributes(datastore &barcodes, int row);

/// The products with this name (spmc) or number (spbh; its case and width count only between two), oldest first, each
/// with its barcode. `found_by` holds the column's name.
std::vector<record> products_by(const QString &column, const value &typed);

/// The same for what was just typed there: a barcode that only one product has counts as its name.
std::vector<record> products_typed(const QString &column, const value &typed);
