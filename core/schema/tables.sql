-- This file is frozen: databases in use were made from it and never run it again. Every change, also a
-- new index or a new row of bill_kinds, is an upgrade: a further script in schema_upgrades().
--
-- Stored data. Every row belongs to an account set (cac_name); only bill_kinds serves all sets.
-- Column names are the system's own. Amounts, prices and quantities are REAL, dates are text
-- 'yyyy-MM-dd HH:mm:ss'. Names may stand twice in the lists, and saves renumber idbh: grids
-- update by id, which is never used again, for another program may still hold it.

CREATE TABLE account_sets (
    cac_name        TEXT NOT NULL PRIMARY KEY,
    idbh            INTEGER,
    dwmc            TEXT,               -- company name on printed bills
    print_line1     TEXT,
    print_line2     TEXT,
    logopath        TEXT,
    bill_day        TEXT,               -- yyyymmdd of the last bill number
    bill_counter    TEXT NOT NULL DEFAULT '0000',
    product_counter TEXT NOT NULL DEFAULT '0000000000'
);

-- Operators ---------------------------------------------------------------------------------

CREATE TABLE operators (
    id       INTEGER PRIMARY KEY AUTOINCREMENT,     -- never used again: rights and password follow it
    cac_name TEXT NOT NULL REFERENCES account_sets ON DELETE CASCADE,
    empid    TEXT,
    empname  TEXT,
    emppass  TEXT,
    idbh     INTEGER                    -- 100: may use the set
);
CREATE INDEX operators_name ON operators (empname);

CREATE TABLE operator_rights (          -- flags in the order of str_user; only 'Y' grants
    id       INTEGER PRIMARY KEY AUTOINCREMENT,
    cac_name TEXT NOT NULL REFERENCES account_sets ON DELETE CASCADE,
    empid    TEXT,
    empname  TEXT NOT NULL,
    right_purchase TEXT, right_sales TEXT, right_cash_income TEXT, right_cash_outlay TEXT,
    right_supplier_return TEXT, right_customer_return TEXT, right_production TEXT,
    right_purchase_order TEXT, right_quotation TEXT, right_production_report TEXT,
    right_purchase_order_report TEXT, right_quotation_report TEXT, right_receivables TEXT,
    right_payables TEXT, right_stock_list TEXT, right_stock_summary TEXT,
    right_purchase_report TEXT, right_sales_report TEXT, right_sales_analysis TEXT,
    right_goods_sales_summary TEXT, right_goods_in_out_summary TEXT, right_bill_edit TEXT,
    right_monthly_report TEXT, right_business_summary TEXT, right_opening_balances TEXT,
    right_catalogue TEXT, right_barcodes TEXT, right_system_maintenance TEXT,
    right_operator_setup TEXT, hide_cost_prices TEXT, right_transfer TEXT,
    right_transfer_report TEXT, right_return_report TEXT, right_daily_sales_report TEXT,
    right_daily_business_report TEXT, right_customer_summary TEXT, right_repair TEXT,
    right_stock_gain_loss TEXT, right_gain_loss_report TEXT, right_customers TEXT,
    right_price_adjustment TEXT, right_price_adjustment_report TEXT,
    right_account_set_info TEXT, right_account_transfer TEXT, right_account_transfer_report TEXT,
    right_account_funds_report TEXT, right_cash_query TEXT, print_sales_note_line TEXT,
    spare_flag_48 TEXT, right_deposit_in TEXT, right_deposit_buyback TEXT,
    right_grain_exchange TEXT, right_deposit_report TEXT, right_buyback_report TEXT,
    right_exchange_report TEXT,
    UNIQUE (cac_name, empname)
);

-- Basic data --------------------------------------------------------------------------------

CREATE TABLE party (
    id       INTEGER PRIMARY KEY AUTOINCREMENT,
    cac_name TEXT NOT NULL REFERENCES account_sets ON DELETE CASCADE,
    khmc     TEXT,
    flag     TEXT,                      -- 客户, 供货商, 收支科目
    address  TEXT,
    tel      TEXT,
    fax      TEXT,
    linkman  TEXT,
    bank     TEXT,                      -- the party's own bank, no money account of the set
    tax      TEXT,
    demo     TEXT
);
CREATE INDEX party_name ON party (cac_name, khmc);

CREATE TABLE product (
    id       INTEGER PRIMARY KEY AUTOINCREMENT,
    cac_name TEXT NOT NULL REFERENCES account_sets ON DELETE CASCADE,
    idbh     INTEGER,
    spmc     TEXT,
    spbh     TEXT,
    sptm     TEXT,
    splb     TEXT,
    ggxh     TEXT,
    spys     TEXT,
    spdw     TEXT,
    spjj     REAL,                      -- purchase price
    hsjj     REAL,
    spsj1    REAL,
    spsj2    REAL,
    spsj3    REAL,
    dhl1     REAL DEFAULT 1,            -- quantity handed out for one unit of grain taken in
    dhl2     REAL DEFAULT 1,
    kcslmin  REAL,
    je_sl    REAL,
    je_cha   REAL,
    je_je    REAL,
    cbjflag  TEXT DEFAULT '加权平均',
    demo     TEXT
);
CREATE INDEX product_name ON product (cac_name, spmc);
CREATE INDEX product_number ON product (cac_name, spbh);

CREATE TABLE barcode (
    id       INTEGER PRIMARY KEY AUTOINCREMENT,
    cac_name TEXT NOT NULL REFERENCES account_sets ON DELETE CASCADE,
    idbh     INTEGER,
    sptm     TEXT,
    spmc     TEXT,
    spbh     TEXT,
    splb     TEXT,
    ggxh     TEXT,
    spys     TEXT,
    spdw     TEXT,
    spjj     REAL
);
CREATE INDEX barcode_product ON barcode (cac_name, spmc);

CREATE TABLE recipe_line (
    id       INTEGER PRIMARY KEY AUTOINCREMENT,
    cac_name TEXT NOT NULL REFERENCES account_sets ON DELETE CASCADE,
    spmcfl   TEXT,                      -- finished product
    idbh     INTEGER,
    spmc     TEXT,                      -- raw material
    spbh     TEXT,
    sptm     TEXT,
    splb     TEXT,
    ggxh     TEXT,
    spys     TEXT,
    spdw     TEXT,
    spjj     REAL,
    sl       REAL,                      -- for one unit of the finished product
    sl_js    REAL
);
CREATE INDEX recipe_line_product ON recipe_line (cac_name, spmcfl);

CREATE TABLE unit (
    id       INTEGER PRIMARY KEY AUTOINCREMENT,
    cac_name TEXT NOT NULL REFERENCES account_sets ON DELETE CASCADE,
    ggdw     TEXT
);
CREATE TABLE warehouse (
    id       INTEGER PRIMARY KEY AUTOINCREMENT,
    cac_name TEXT NOT NULL REFERENCES account_sets ON DELETE CASCADE,
    mdmc     TEXT
);
CREATE TABLE category (
    id       INTEGER PRIMARY KEY AUTOINCREMENT,
    cac_name TEXT NOT NULL REFERENCES account_sets ON DELETE CASCADE,
    splb     TEXT
);
CREATE TABLE colour (
    id       INTEGER PRIMARY KEY AUTOINCREMENT,
    cac_name TEXT NOT NULL REFERENCES account_sets ON DELETE CASCADE,
    spys     TEXT
);
CREATE TABLE money_account (
    id       INTEGER PRIMARY KEY AUTOINCREMENT,
    cac_name TEXT NOT NULL REFERENCES account_sets ON DELETE CASCADE,
    itemmc   TEXT
);

-- Bills -------------------------------------------------------------------------------------

-- What a kind of bill does to the ledgers. The factors apply to the amounts as stored; returns and
-- 代储收购 store theirs negative. The row that a bill posts to its party's ledger is
-- due x total + settled x settled amount, and there is none when that is 0.
CREATE TABLE bill_kinds (
    types   TEXT NOT NULL PRIMARY KEY,
    class   TEXT,                       -- 是 receipt, 否 payment, 购, 销; other kinds have none
    flag    TEXT,                       -- kind of party that a new name becomes
    ledger  TEXT,                       -- receivable or payable
    due     INTEGER NOT NULL,
    settled INTEGER NOT NULL,
    money   INTEGER NOT NULL            -- the money account changes by money × ready_money
);
INSERT INTO bill_kinds VALUES
    ('进货',       '购', '供货商',   'payable',     1, -1, -1),
    ('库存退货',   NULL, '供货商',   'payable',     1, -1, -1),
    ('销售',       '销', '客户',     'receivable',  1, -1,  1),
    ('销售退货',   NULL, '客户',     'receivable',  1, -1,  1),
    ('代储入库',   NULL, '客户',     NULL,          0,  0,  1),
    ('代储收购',   NULL, '客户',     'payable',    -1,  1,  1),
    ('兑换粮食',   NULL, '客户',     NULL,          0,  0,  1),
    ('营业收入',   '是', '收支科目', 'receivable',  1, -1,  1),
    ('其他收入',   '是', '收支科目', 'receivable',  1, -1,  1),
    ('借入款项',   '是', '供货商',   'payable',     0,  1,  1),
    ('收回欠款',   '是', '客户',     'receivable',  0, -1,  1),
    ('预收货款',   '是', '客户',     'receivable',  0, -1,  1),
    ('营业费用',   '否', '收支科目', 'payable',     1, -1, -1),
    ('其他费用',   '否', '收支科目', 'payable',     1, -1, -1),
    ('借出款项',   '否', '客户',     'receivable',  0,  1, -1),
    ('支付欠款',   '否', '供货商',   'payable',     0, -1, -1),
    ('预付货款',   '否', '供货商',   'payable',     0, -1, -1),
    ('库存调拨',   NULL, NULL,       NULL,          0,  0,  0),
    ('库存调价',   NULL, '供货商',   'payable',     1, -1,  0),
    ('库存损益',   NULL, NULL,       NULL,          0,  0,  0),
    ('生产加工',   NULL, NULL,       NULL,          0,  0,  0),
    ('采购订单',   NULL, '供货商',   NULL,          0,  0,  0),
    ('报价单',     NULL, '客户',     NULL,          0,  0,  0),
    ('期初库存',   NULL, NULL,       NULL,          0,  0,  0),
    ('期初应收款', NULL, '客户',     'receivable',  0,  1,  0),
    ('期初应付款', NULL, '供货商',   'payable',     0,  1,  0),
    ('建账金额',   NULL, NULL,       NULL,          0,  0,  1);

-- Header of every bill. A changed header is updated in place: deleting it takes the lines along.
-- The opening stock is one bill with the number 期初库存. Every list leaves the four opening bills
-- out.
CREATE TABLE bill (
    id          INTEGER PRIMARY KEY AUTOINCREMENT,
    cac_name    TEXT NOT NULL REFERENCES account_sets ON DELETE CASCADE,
    bh          TEXT NOT NULL,
    types       TEXT NOT NULL,
    rq          TEXT,
    khmc        TEXT,
    account_rec REAL,                   -- total
    ready_money REAL,                   -- received or paid
    itemmc      TEXT,                   -- money account, `bank` on the forms of cash bills
    empname     TEXT,                   -- operator
    ywy         TEXT,                   -- handler
    demo        TEXT,
    money_char  TEXT,
    khattr      TEXT,                   -- the customer's attribute on the printed sales bill
    revision    INTEGER NOT NULL DEFAULT 1,     -- counts the saves: a change to an older one is refused
    UNIQUE (cac_name, bh)
);
CREATE INDEX bill_date ON bill (cac_name, rq);
CREATE INDEX bill_party ON bill (cac_name, khmc);
CREATE INDEX bill_kind ON bill (cac_name, types, rq, account_rec, ready_money);

-- Lines of every bill. The grids name quantity and amounts after their kind:
--   sl  xssl, jhsl, dbsl, tzsl      je  xsje, ysje, dbje, tzje
-- Kind and date repeat the header's, so that stock is read from the lines alone.
CREATE TABLE bill_line (
    id       INTEGER PRIMARY KEY AUTOINCREMENT,
    cac_name TEXT NOT NULL,
    bh       TEXT NOT NULL,
    idbh     INTEGER,
    types    TEXT NOT NULL,
    rq       TEXT,
    flag     TEXT,                      -- 兑入商品, 兑出商品; 领料出库, 成品入库
    flag2    TEXT,                      -- 来粮加工, 成品, 代储加工
    spmc     TEXT,
    spbh     TEXT,
    sptm     TEXT,
    splb     TEXT,
    ggxh     TEXT,
    spys     TEXT,
    ggdw     TEXT,
    mdmc     TEXT,                      -- mdmc1 on a transfer
    mdmc2    TEXT,                      -- where a transfer goes; mdmc again on a 库存调价
    spjj     REAL,                      -- purchase price; the new one on a 库存调价
    spsj     REAL,                      -- sale price
    xscb     REAL,                      -- unit cost, stored negative on 销售退货
    sl       REAL,
    je       REAL,                      -- before discount
    zk       REAL,
    zkje     REAL,                      -- after discount
    sl_js    REAL,
    spdemo   TEXT,
    stock    REAL NOT NULL DEFAULT 0,   -- what the line adds to own stock in mdmc
    deposit  REAL NOT NULL DEFAULT 0,   -- what it adds to the client's grain in store
    FOREIGN KEY (cac_name, bh) REFERENCES bill (cac_name, bh) ON DELETE CASCADE
);
CREATE INDEX bill_line_bill ON bill_line (cac_name, bh);
CREATE INDEX bill_line_date ON bill_line (cac_name, rq);
CREATE INDEX bill_line_prices ON bill_line (cac_name, spmc, types, rq);      -- newest first, also for one customer
-- An IN list of three or more builds a table at every insert: saving took four times as long with one here.
CREATE INDEX bill_line_lots ON bill_line (cac_name, spmc, rq)
    WHERE stock > 0 OR types IN ('进货', '库存退货') OR types = '库存调价';
CREATE INDEX bill_line_place_lots ON bill_line (cac_name, spmc, iif(types = '库存调拨', mdmc2, mdmc), rq)
    WHERE stock > 0 OR types IN ('进货', '库存退货') OR types IN ('库存调价', '库存调拨');
-- A partial index answers by itself only when it also holds the column of its condition.
CREATE INDEX bill_line_last_sale ON bill_line (cac_name, spmc, mdmc, rq, types) WHERE types = '销售';
CREATE INDEX bill_line_profit ON bill_line (cac_name, rq, sl, xscb, zkje, types) WHERE types IN ('销售', '销售退货');
CREATE INDEX bill_line_deposit ON bill_line (cac_name, bh, spmc, deposit) WHERE deposit <> 0;

-- Own stock as it stands. Triggers write it, and a rename moves whole places.
CREATE TABLE stock_place (
    cac_name TEXT, spmc TEXT, mdmc TEXT, splb TEXT, spbh TEXT, spys TEXT, ggxh TEXT,
    sl       REAL NOT NULL,
    lines    INTEGER NOT NULL,          -- that moved it; the place goes with the last one
    PRIMARY KEY (cac_name, spmc, mdmc, splb, spbh, spys, ggxh)
) WITHOUT ROWID;

-- Ledgers. A bill posts at most one row to each; its amounts follow from its kind. The opening
-- rows hang on three bills of every set, 期初应收款, 期初应付款 and 期初现金: many rows, one number.
CREATE TABLE receivable (
    id          INTEGER PRIMARY KEY AUTOINCREMENT,
    cac_name    TEXT NOT NULL,
    bh          TEXT NOT NULL,
    types       TEXT NOT NULL,
    rq          TEXT,
    khmc        TEXT,
    ready_money REAL,                   -- + the party owes more
    empname     TEXT,
    ywy         TEXT,
    demo        TEXT,
    FOREIGN KEY (cac_name, bh) REFERENCES bill (cac_name, bh) ON DELETE CASCADE
);
CREATE INDEX receivable_bill ON receivable (cac_name, bh);
CREATE INDEX receivable_party ON receivable (cac_name, khmc, rq, empname, ready_money);

CREATE TABLE payable (
    id          INTEGER PRIMARY KEY AUTOINCREMENT,
    cac_name    TEXT NOT NULL,
    bh          TEXT NOT NULL,
    types       TEXT NOT NULL,
    rq          TEXT,
    khmc        TEXT,
    ready_money REAL,                   -- + we owe the party more
    empname     TEXT,
    ywy         TEXT,
    demo        TEXT,
    FOREIGN KEY (cac_name, bh) REFERENCES bill (cac_name, bh) ON DELETE CASCADE
);
CREATE INDEX payable_bill ON payable (cac_name, bh);
CREATE INDEX payable_party ON payable (cac_name, khmc, rq, empname, ready_money);

CREATE TABLE money_journal (
    id          INTEGER PRIMARY KEY AUTOINCREMENT,
    cac_name    TEXT NOT NULL,
    bh          TEXT NOT NULL,
    types       TEXT NOT NULL,
    rq          TEXT,
    khmc        TEXT,
    account_rec REAL,                   -- due
    ready_money REAL,                   -- received or paid; in or out follows from the kind
    itemmc      TEXT,                   -- money account, `bank` on the forms
    money_char  TEXT,
    empname     TEXT,
    ywy         TEXT,
    demo        TEXT,
    FOREIGN KEY (cac_name, bh) REFERENCES bill (cac_name, bh) ON DELETE CASCADE
);
CREATE INDEX money_journal_bill ON money_journal (cac_name, bh);
CREATE INDEX money_journal_account ON money_journal (cac_name, itemmc, types, rq, ready_money);

CREATE TABLE account_transfer (
    id          INTEGER PRIMARY KEY AUTOINCREMENT,
    cac_name    TEXT NOT NULL REFERENCES account_sets ON DELETE CASCADE,
    bh          TEXT NOT NULL,
    types       TEXT DEFAULT '存款取款',
    rq          TEXT,
    account_out TEXT,
    account_in  TEXT,
    money_je    REAL,
    empname     TEXT,
    UNIQUE (cac_name, bh)
);

CREATE TABLE memo (
    id       INTEGER PRIMARY KEY AUTOINCREMENT,
    cac_name TEXT NOT NULL REFERENCES account_sets ON DELETE CASCADE,
    idbh     INTEGER,
    rq       TEXT,
    demo     TEXT
);

-- Repair tickets. One is settled for as long as the receipt that it was paid with exists.
CREATE TABLE repair (
    id       INTEGER PRIMARY KEY AUTOINCREMENT,
    cac_name TEXT NOT NULL REFERENCES account_sets ON DELETE CASCADE,
    rq       TEXT,
    khmc     TEXT,
    tel      TEXT,
    item     TEXT,
    fault    TEXT,
    quote    REAL,
    bill_id  INTEGER REFERENCES bill ON DELETE SET NULL
);
CREATE INDEX repair_bill ON repair (bill_id);

CREATE TABLE figures_text (text TEXT);      -- what the views and triggers were made from
INSERT INTO figures_text VALUES ('');
