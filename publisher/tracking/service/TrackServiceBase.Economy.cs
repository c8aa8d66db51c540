/*
 * Declares the calls that log goods bought and used, currency changes and payments. Goods take
 * double amounts, while the abstract economy and payment methods take int. The only method with a
 * body bridges that gap for the economy call: it converts double amounts to int and passes them to
 * the int overload, so a subclass has to implement just that one.
 */
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Logs what players earn, spend and pay.</content>
public abstract partial class TrackServiceBase
{
    public abstract Task<Result> LogGoodsPurchase(
        string? goodsName,
        GoodsType goodsType,
        GoodsSubtype goodsSubtype,
        Taxonomy? taxonomy = null,
        double? amount1 = null,
        double? totalAmount = null,
        string? currency1 = null,
        string? currency2 = null,
        string? currency3 = null,
        string? currency4 = null,
        string? currencyFlow = null,
        double? value1 = null,
        double? value2 = null,
        double? value3 = null,
        double? value4 = null,
        double? paidAmount = null,
        double? paidBalance = null,
        double? freeAmount = null,
        double? freeBalance = null,
        double? sampleRate = null,
        string? itemCode = null,
        string? imageUrl = null,
        DateTime? clientDeviceTs = null);

    /// <summary>
    /// Has the same parameters as LogGoodsPurchase up to sampleRate, but the 21st is useType here
    /// and itemCode there. Both are strings, so a mix-up of positional arguments still compiles.
    /// </summary>
    public abstract Task<Result> LogGoodsUse(
        string? goodsName,
        GoodsType goodsType,
        GoodsSubtype goodsSubtype,
        Taxonomy? taxonomy = null,
        double? amount1 = null,
        double? totalAmount = null,
        string? currency1 = null,
        string? currency2 = null,
        string? currency3 = null,
        string? currency4 = null,
        string? currencyFlow = null,
        double? value1 = null,
        double? value2 = null,
        double? value3 = null,
        double? value4 = null,
        double? paidAmount = null,
        double? paidBalance = null,
        double? freeAmount = null,
        double? freeBalance = null,
        double? sampleRate = null,
        string? useType = null,
        DateTime? clientDeviceTs = null);

    public abstract Task<Result> LogEconomy(
        int amount1,
        string? currency1,
        Taxonomy? taxonomy = null,
        string? currency2 = null,
        string? currency3 = null,
        string? currency4 = null,
        string? currencyFlow = null,
        int? amount2 = null,
        int? amount3 = null,
        int? amount4 = null,
        int? totalAmount = null,
        DateTime? clientDeviceTs = null);

    /// <summary>
    /// The casts select the int overload; without them this method would call itself endlessly.
    /// Each amount is cut toward zero on its own and null stays null, so amounts of 1.5 and 1.5
    /// with a total of 3.0 are passed on as 1, 1 and 3. Values must fit in an int. A call with an
    /// int amount1 still lands here if another amount is a double.
    /// </summary>
    public virtual Task<Result> LogEconomy(
        double amount1,
        string? currency1,
        Taxonomy? taxonomy = null,
        string? currency2 = null,
        string? currency3 = null,
        string? currency4 = null,
        string? currencyFlow = null,
        double? amount2 = null,
        double? amount3 = null,
        double? amount4 = null,
        double? totalAmount = null,
        DateTime? clientDeviceTs = null) =>
        LogEconomy(
            (int)amount1, currency1, taxonomy, currency2, currency3, currency4, currencyFlow, (int?)amount2, (int?)amount3, (int?)amount4,
            (int?)totalAmount, clientDeviceTs);

    public abstract Task<Result> LogPayment(
        int amount1,
        string? currency1,
        Provider provider,
        string? transId,
        string? status = null,
        string? kingdom = null,
        string? phylum = null,
        int? amount2 = null,
        DateTime? clientDeviceTs = null);
}
