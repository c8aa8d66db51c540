/*
 * Defines the calls about goods, economy changes and payments that a concrete factory must be able
 * to create. Most are abstract, but the economy call has two overloads: the int form is abstract,
 * and the double form falls back to it. A factory for whole amounts needs only the int form, while
 * one that keeps fractions overrides both. Results are nullable, so callers must handle a call
 * that wasn't created.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Creates calls about what players buy, earn and use.</content>
public abstract partial class TrackCallFactoryBase
{
    public abstract TrackCallBase? CreateGoodsPurchaseTrack(
        string? goodsName,
        GoodsType goodsType,
        GoodsSubtype goodsSubtype,
        Taxonomy? taxonomy,
        double? amount1,
        double? totalAmount,
        string? currency1,
        string? currency2,
        string? currency3,
        string? currency4,
        string? currencyFlow,
        double? value1,
        double? value2,
        double? value3,
        double? value4,
        double? paidAmount,
        double? paidBalance,
        double? freeAmount,
        double? freeBalance,
        double? sampleRate,
        string? itemCode,
        string? imageUrl,
        DateTime? clientDeviceTs);

    public abstract TrackCallBase? CreateGoodsUseTrack(
        string? goodsName,
        GoodsType goodsType,
        GoodsSubtype goodsSubtype,
        Taxonomy? taxonomy,
        double? amount1,
        double? totalAmount,
        string? currency1,
        string? currency2,
        string? currency3,
        string? currency4,
        string? currencyFlow,
        double? value1,
        double? value2,
        double? value3,
        double? value4,
        double? paidAmount,
        double? paidBalance,
        double? freeAmount,
        double? freeBalance,
        double? sampleRate,
        string? useType,
        DateTime? clientDeviceTs);

    /// <summary>
    /// Must not forward to the double overload unless the factory overrides that one too, because
    /// the default double version calls this method.
    /// </summary>
    public abstract TrackCallBase? CreateEconomyTrack(
        int amount1,
        string? currency1,
        Taxonomy? taxonomy,
        string? currency2,
        string? currency3,
        string? currency4,
        string? currencyFlow,
        int? amount2,
        int? amount3,
        int? amount4,
        int? totalAmount,
        DateTime? clientDeviceTs);

    /// <summary>
    /// Converts the amounts to int and calls the abstract overload. The casts cut off the fraction
    /// towards zero and don't round: 12.9 becomes 12 and -2.7 becomes -2. Optional amounts that are
    /// null stay null. The casts also choose the overload, since double arguments would select this
    /// method again.
    /// </summary>
    public virtual TrackCallBase? CreateEconomyTrack(
        double amount1,
        string? currency1,
        Taxonomy? taxonomy,
        string? currency2,
        string? currency3,
        string? currency4,
        string? currencyFlow,
        double? amount2,
        double? amount3,
        double? amount4,
        double? totalAmount,
        DateTime? clientDeviceTs) =>
        CreateEconomyTrack(
            (int)amount1,
            currency1,
            taxonomy,
            currency2,
            currency3,
            currency4,
            currencyFlow,
            (int?)amount2,
            (int?)amount3,
            (int?)amount4,
            (int?)totalAmount,
            clientDeviceTs);

    public abstract TrackCallBase? CreatePaymentTrack(
        int amount1,
        string? currency1,
        Provider provider,
        string? transId,
        string? status,
        string? kingdom,
        string? phylum,
        int? amount2,
        DateTime? clientDeviceTs);
}
