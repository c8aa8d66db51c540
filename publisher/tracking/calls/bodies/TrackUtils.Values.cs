using System.Diagnostics.CodeAnalysis;
using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Keys = Quenza.Qdk.Durezazi.Duvaz.TrackServiceConstants;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// Writes what legacy calls say as members of a JSON object. A writer that refuses its arguments says why in the log, writes nothing and
/// answers false.
/// </summary>
public static partial class TrackUtils
{
    public static void WriteTaxonomy(JsonFragment json, Taxonomy? taxonomy)
    {
        json.PutIfSet(Keys.Kingdom, taxonomy?.Kingdom);
        json.PutIfSet(Keys.Phylum, taxonomy?.Phylum);
        json.PutIfSet(Keys.Class, taxonomy?.Class);
        json.PutIfSet(Keys.Family, taxonomy?.Family);
        json.PutIfSet(Keys.Genus, taxonomy?.Genus);
    }

    public static void WriteOverrideTaxonomy(JsonFragment json, Taxonomy? taxonomy)
    {
        json.PutIfSet(Keys.OverrideKingdom, taxonomy?.Kingdom);
        json.PutIfSet(Keys.OverridePhylum, taxonomy?.Phylum);
        json.PutIfSet(Keys.OverrideClass, taxonomy?.Class);
        json.PutIfSet(Keys.OverrideFamily, taxonomy?.Family);
        json.PutIfSet(Keys.OverrideGenus, taxonomy?.Genus);
    }

    /// <summary>Whether all these fields of an association may be encrypted.</summary>
    public static bool VerifyEncryptAssociateFields([NotNullWhen(true)] string[]? encryptFields) =>
        encryptFields is { Length: > 0 } && encryptFields.All(Keys.EncryptAssociateAllowedEncryptFields.Contains);

    public static void PutIfSet(this JsonFragment json, string key, string? value)
    {
        if (!string.IsNullOrEmpty(value))
        {
            json.Put(key, value);
        }
    }

    public static void PutIfSet(this JsonFragment json, string key, long? value, bool asText = false)
    {
        if (value is { } number && asText)
        {
            json.Put(key, StringUtil.ToStringInvariant(number));
        }
        else if (value is { } plain)
        {
            json.Put(key, plain);
        }
    }

    /// <summary>A number that JSON does not know would make all unreadable that is sent with it, and says nothing anyway.</summary>
    public static void PutIfSet(this JsonFragment json, string key, double? value)
    {
        if (value is { } number && double.IsFinite(number))
        {
            json.Put(key, number);
        }
    }

    public static void PutIfSet(this JsonFragment json, string key, bool? value, bool asText = false)
    {
        if (value is { } flag && asText)
        {
            json.Put(key, flag ? "true" : "false");
        }
        else if (value is { } plain)
        {
            json.Put(key, plain);
        }
    }

    /// <summary>Puts a time in milliseconds.</summary>
    public static void PutIfSet(this JsonFragment json, string key, DateTime? value)
    {
        if (value is { } time)
        {
            json.Put(key, time);
        }
    }

    public static void PutIfSet(this JsonFragment json, string key, Snuid? value) => json.PutIfSet(key, value?.ToString());

    public static void PutIfSet(this JsonFragment json, string key, Snid? value, bool asText = false) =>
        json.PutIfSet(key, (long?)value, asText);

    public static void PutIfSet(this JsonFragment json, string key, Qid? value, bool asText = false) =>
        json.PutIfSet(key, value?.Value, asText);

    public static void PutIfSet(this JsonFragment json, string key, ClientId? value) => json.PutIfSet(key, (long?)value);

    public static void PutIfSet(this JsonFragment json, string key, Pid? value) => json.PutIfSet(key, value?.ToString());

    public static void PutIfSet(this JsonFragment json, string key, Qid[]? value)
    {
        if (value != null)
        {
            json.Put(key, value.Select(static qid => qid.ToString()));
        }
    }

    public static void PutIfSet(this JsonFragment json, string key, Pid[]? value)
    {
        if (value != null)
        {
            json.Put(key, value.Select(static pid => pid.ToString()));
        }
    }

    public static void Put(this JsonFragment json, string key, IEnumerable<string?> texts)
    {
        json.ObjectKey(key);
        json.ArrayBegin();
        foreach (var text in texts)
        {
            json.Write(text);
        }

        json.ArrayEnd();
    }

    private static void Put(this JsonFragment json, string key, DateTime time) =>
        json.Put(key, TimeUtil.DateTimeToMillisecondsTimeStampAsLong(time));

    /// <summary>Puts when it happened, which is now unless the caller knows better.</summary>
    private static void PutTime(this JsonFragment json, DateTime? time) => json.Put(
        Keys.ClientDeviceTs,
        time is { } known ? TimeUtil.DateTimeToMillisecondsTimeStampAsLong(known) : TimeUtil.CurrentTimeStampInMilliseconds());

    private static bool CanWrite([NotNullWhen(true)] JsonFragment? json) => Preconditions.NotNull(json, "json");

    private static bool FitsInto(IReadOnlyList<string> names, Array? values, string complaint) =>
        Preconditions.True(values == null || values.Length <= names.Count, complaint, names.Count);

    /// <summary>Whether players are named, by either id, or each by both.</summary>
    private static bool NamesSomebody(Qid[]? qids, Pid[]? players, string qidsName, string playersName) =>
        Preconditions.True(qids is { Length: > 0 } || players is { Length: > 0 }, "{0} and {1} cannot both be null", qidsName, playersName)
        && Preconditions.True(
            qids == null || players == null || qids.Length == players.Length,
            "Length of {0} and {1} arrays should be the same",
            qidsName,
            playersName);

    private static bool MatchIfGiven(Qid[]? qids, Pid[]? players, string complaint) => Preconditions.True(
        qids is not { Length: > 0 } || players is not { Length: > 0 } || qids.Length == players.Length, complaint);
}
