/*
 * Builds the bodies of the calls that report bought or used goods, an economy change or a payment,
 * as members of a JSON object that the caller supplies. The purchase and use methods share one
 * private writer for the fields they have in common, and add their own fields only once it has
 * succeeded. The economy and payment methods check and write their fields themselves. Checks come
 * before the first write everywhere, so the object is unchanged after a false result. The event
 * time is written on every success, and optional fields only when they hold a usable value.
 */
using System.Diagnostics.CodeAnalysis;
using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Keys = Quenza.Qdk.Durezazi.Duvaz.TrackServiceConstants;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Writes what players buy, earn and use.</content>
public static partial class TrackUtils
{
    /// <summary>
    /// Fails only when WriteGoods does, that is, without an object or a goods name. A purchase with
    /// neither itemCode nor imageUrl still returns true.
    /// </summary>
    public static bool WriteGoodsPurchase(
        JsonFragment? json,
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
        DateTime? clientDeviceTs)
    {
        // Arguments go by position, and long runs of neighbours share the type string or double.
        // Swapping two of them here or in WriteGoods still compiles but puts values under the
        // wrong keys, so change the order in both places together, and in WriteGoodsUse too.
        if (!WriteGoods(
            json, goodsName, goodsType, goodsSubtype, taxonomy, amount1, totalAmount, currency1, currency2, currency3, currency4,
            currencyFlow, value1, value2, value3, value4, paidAmount, paidBalance, freeAmount, freeBalance, sampleRate, clientDeviceTs))
        {
            return false;
        }

        // WriteGoods returned true, and its NotNullWhen attribute tells the compiler that json is
        // not null from here on.
        json.PutIfSet(Keys.ItemCode, itemCode);
        json.PutIfSet(Keys.ImageUrl, imageUrl);
        return true;
    }

    /// <summary>
    /// Produces the same members as WriteGoodsPurchase, except that useType takes the place of
    /// itemCode and imageUrl.
    /// </summary>
    public static bool WriteGoodsUse(
        JsonFragment? json,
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
        DateTime? clientDeviceTs)
    {
        if (!WriteGoods(
            json, goodsName, goodsType, goodsSubtype, taxonomy, amount1, totalAmount, currency1, currency2, currency3, currency4,
            currencyFlow, value1, value2, value3, value4, paidAmount, paidBalance, freeAmount, freeBalance, sampleRate, clientDeviceTs))
        {
            return false;
        }

        json.PutIfSet(Keys.UseType, useType);
        return true;
    }

    /// <summary>
    /// Requires amount1 and currency1. A NaN in amount1 rejects the call, while a NaN in amount2 is
    /// just left out and the result is still true.
    /// </summary>
    public static bool WriteEconomy(
        JsonFragment? json,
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
        DateTime? clientDeviceTs)
    {
        // The checks short-circuit, so only the first failure is logged. amount1 needs its own
        // test for a finite number, because it is written with Put and so bypasses the filter in
        // PutIfSet.
        if (!(CheckNotNull(json)
            && Preconditions.NotNullOrEmpty(currency1, "!string.IsNullOrEmpty(currency1)")
            && Preconditions.True(double.IsFinite(amount1), "amount1 is a number")))
        {
            return false;
        }

        json.Put(Keys.Amount1, amount1);
        json.Put(Keys.Currency1, currency1);
        json.PutEventTime(clientDeviceTs);
        json.PutIfSet(Keys.TotalAmount, totalAmount);
        json.PutIfSet(Keys.Currency2, currency2);
        json.PutIfSet(Keys.Currency3, currency3);
        json.PutIfSet(Keys.Currency4, currency4);
        json.PutIfSet(Keys.CurrencyFlow, currencyFlow);
        json.PutIfSet(Keys.Amount2, amount2);
        json.PutIfSet(Keys.Amount3, amount3);
        json.PutIfSet(Keys.Amount4, amount4);
        WriteTaxonomy(json, taxonomy);
        return true;
    }

    /// <summary>
    /// Needs no test for a finite amount, because amount1 is an int. Zero and negative amounts are
    /// accepted.
    /// </summary>
    public static bool WritePayment(
        JsonFragment? json,
        int amount1,
        string? currency1,
        Provider provider,
        string? transId,
        string? status,
        string? kingdom,
        string? phylum,
        int? amount2,
        DateTime? clientDeviceTs)
    {
        if (!(CheckNotNull(json) && Preconditions.NotNullOrEmpty(currency1, "!string.IsNullOrEmpty(currency1)")))
        {
            return false;
        }

        json.Put(Keys.Amount1, amount1);
        json.Put(Keys.Currency1, currency1);
        json.Put(Keys.Provider, TrackEnums.StringValue(provider));
        json.PutEventTime(clientDeviceTs);
        json.PutIfSet(Keys.TransId, transId);
        json.PutIfSet(Keys.Status, status);
        // These two share their keys with WriteTaxonomy, but come as plain strings, without the
        // class, family and genus.
        json.PutIfSet(Keys.Kingdom, kingdom);
        json.PutIfSet(Keys.Phylum, phylum);
        json.PutIfSet(Keys.Amount2, amount2);
        return true;
    }

    /// <summary>
    /// Requires only the goods name. Unlike in WriteEconomy, currency1 and amount1 are optional
    /// here.
    /// </summary>
    private static bool WriteGoods(
        [NotNullWhen(true)] JsonFragment? json,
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
        DateTime? clientDeviceTs)
    {
        if (!(CheckNotNull(json) && Preconditions.NotNullOrEmpty(goodsName, "!string.IsNullOrEmpty(goodsName)")))
        {
            return false;
        }

        json.Put(Keys.GoodsName, goodsName);
        json.Put(Keys.GoodsType, TrackEnums.StringValue(goodsType));
        json.Put(Keys.GoodsSubtype, TrackEnums.StringValue(goodsSubtype));
        json.PutEventTime(clientDeviceTs);
        // Zero counts as set: a freeBalance of 0 is written, while null, NaN and infinity are
        // omitted. An absent balance therefore differs from an empty one.
        json.PutIfSet(Keys.Amount1, amount1);
        json.PutIfSet(Keys.TotalAmount, totalAmount);
        json.PutIfSet(Keys.Currency1, currency1);
        json.PutIfSet(Keys.Currency2, currency2);
        json.PutIfSet(Keys.Currency3, currency3);
        json.PutIfSet(Keys.Currency4, currency4);
        json.PutIfSet(Keys.CurrencyFlow, currencyFlow);
        json.PutIfSet(Keys.SampleRate, sampleRate);
        json.PutIfSet(Keys.Value1, value1);
        json.PutIfSet(Keys.Value2, value2);
        json.PutIfSet(Keys.Value3, value3);
        json.PutIfSet(Keys.Value4, value4);
        json.PutIfSet(Keys.PaidAmount, paidAmount);
        json.PutIfSet(Keys.PaidBalance, paidBalance);
        json.PutIfSet(Keys.FreeAmount, freeAmount);
        json.PutIfSet(Keys.FreeBalance, freeBalance);
        WriteTaxonomy(json, taxonomy);
        return true;
    }
}
