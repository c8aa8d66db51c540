using Quenza.Core.ErrorHandling;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Converts the enums of track calls to the strings that are sent.</summary>
public static class TrackEnums
{
    private static readonly string[] PerfMetricTexts =
        ["api", "fps", "bandwidth", "mem_usage", "transition", "request", "load", "error", "timing"];

    private static readonly string[] NumFriendsMetricTexts =
        ["num_neighbor", "num_sn_friends", "num_friends_with_app", "num_non_friend_neighbors"];

    private static readonly string[] AppFriendActionTexts = ["add", "remove"];

    private static readonly string[] GenderTexts = ["male", "female", "unknown"];

    private static readonly string[] GoodsTypeTexts = ["consumable", "durable"];

    private static readonly string[] GoodsSubtypeTexts = ["perpetual", "null"];

    private static readonly string[] ProviderTexts =
    [
        "android", "att", "fb_credits", "game_card", "global_collect", "itunes", "offerpal", "paymentech", "paypal_eco",
        "sprint", "tmobile",
    ];

    public static string StringValue(PerfMetric value) => GetText(PerfMetricTexts, (int)value, "perf metric not defined: {0}");

    public static string StringValue(NumFriendsMetric value) =>
        GetText(NumFriendsMetricTexts, (int)value, "num friends metric not defined: {0}");

    public static string StringValue(AppFriendAction value) =>
        GetText(AppFriendActionTexts, (int)value, "app friend action not defined: {0}");

    public static string StringValue(Gender value) => GetText(GenderTexts, (int)value, "gender not defined: {0}");

    public static string StringValue(GoodsType value) => GetText(GoodsTypeTexts, (int)value, "goods type not defined: {0}");

    public static string StringValue(GoodsSubtype value) => GetText(GoodsSubtypeTexts, (int)value, "goods subtype not defined: {0}");

    public static string StringValue(Provider value) => GetText(ProviderTexts, (int)value, "provider not defined: {0}");

    public static Gender StringToGender(string? text)
    {
        if (string.Equals(text, "male", StringComparison.OrdinalIgnoreCase))
        {
            return Gender.Male;
        }

        return string.Equals(text, "female", StringComparison.OrdinalIgnoreCase) ? Gender.Female : Gender.Unknown;
    }

    private static string GetText(string[] texts, int value, string errorFormat)
    {
        var isDefined = value >= 0 && value < texts.Length;
        return Preconditions.True(isDefined, errorFormat, value) ? texts[value] : "";
    }
}
