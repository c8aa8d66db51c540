/*
 * Builds tracking calls for goods purchases, goods use, economy changes and payments. The methods
 * bind their arguments in a lambda for a TrackUtils writer, and Create turns the filled JSON
 * fragment into a call or returns null if the writer refuses. Economy amounts come in int and
 * double forms, and both end in the double form so that there is a single place that writes them.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Creates calls about what players buy, earn and use.</content>
public partial class JsonTrackCallFactory
{
    /// <summary>
    /// The order of the writer arguments has to follow the order of its parameters. Long runs share
    /// one type, such as currency1 to currency4 and value1 to freeBalance, so the compiler can't
    /// catch two swapped names.
    /// </summary>
    public override TrackCallBase? CreateGoodsPurchaseTrack(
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
        DateTime? clientDeviceTs) => Create(
            TrackApi.LogGoodsPurchase,
            json => TrackUtils.WriteGoodsPurchase(
                json, goodsName, goodsType, goodsSubtype, taxonomy, amount1, totalAmount, currency1, currency2, currency3, currency4,
                currencyFlow, value1, value2, value3, value4, paidAmount, paidBalance, freeAmount, freeBalance, sampleRate, itemCode,
                imageUrl, clientDeviceTs));

    /// <summary>
    /// Takes the same arguments as the purchase call up to sampleRate, then useType in place of
    /// itemCode and imageUrl. The TrackApi value and the writer must be changed together, because
    /// nothing checks that they match.
    /// </summary>
    public override TrackCallBase? CreateGoodsUseTrack(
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
        DateTime? clientDeviceTs) => Create(
            TrackApi.LogGoodsUse,
            json => TrackUtils.WriteGoodsUse(
                json, goodsName, goodsType, goodsSubtype, taxonomy, amount1, totalAmount, currency1, currency2, currency3, currency4,
                currencyFlow, value1, value2, value3, value4, paidAmount, paidBalance, freeAmount, freeBalance, sampleRate, useType,
                clientDeviceTs));

    /// <summary>
    /// Widens whole amounts and forwards them, so 5 becomes 5.0 and a null optional amount stays
    /// null. The cast on amount1 selects the double overload; without it the call would bind to
    /// this same method and recurse without end.
    /// </summary>
    public override TrackCallBase? CreateEconomyTrack(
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
        DateTime? clientDeviceTs) =>
        CreateEconomyTrack(
            (double)amount1, currency1, taxonomy, currency2, currency3, currency4, currencyFlow, amount2, amount3, amount4, totalAmount,
            clientDeviceTs);

    /// <summary>
    /// Writes the amounts with their fractions, so 2.5 reaches the writer as 2.5. This override
    /// must stay: the base version casts to int and calls the int overload, which here calls back
    /// into the double one, so removing it would create an endless loop.
    /// </summary>
    public override TrackCallBase? CreateEconomyTrack(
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
        DateTime? clientDeviceTs) => Create(
            TrackApi.LogEconomy,
            json => TrackUtils.WriteEconomy(
                json, amount1, currency1, taxonomy, currency2, currency3, currency4, currencyFlow, amount2, amount3, amount4, totalAmount,
                clientDeviceTs));

    /// <summary>
    /// Takes whole amounts only. amount1 is required, while amount2 may be null and is passed on
    /// that way.
    /// </summary>
    public override TrackCallBase? CreatePaymentTrack(
        int amount1,
        string? currency1,
        Provider provider,
        string? transId,
        string? status,
        string? kingdom,
        string? phylum,
        int? amount2,
        DateTime? clientDeviceTs) => Create(
            TrackApi.LogPayment,
            json => TrackUtils.WritePayment(json, amount1, currency1, provider, transId, status, kingdom, phylum, amount2, clientDeviceTs));
}
