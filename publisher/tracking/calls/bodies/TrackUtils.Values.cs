using System.Diagnostics.CodeAnalysis;
using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Keys = Quenza.Qdk.Durezazi.Duvaz.TrackServiceConstants;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Writes the fields of track calls as members of a JSON object.</summary>
/// <remarks>If an argument is invalid, a method logs the reason, writes nothing and returns false.</remarks>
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

    /// <summary>Returns whether the array contains only fields that can be encrypted, and at least one.</summary>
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

    /// <summary>Writes a number. Leaves out NaN and infinity, because they would make the whole request unreadable.</summary>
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

    /// <summary>Writes a time as a timestamp in milliseconds.</summary>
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

    /// <summary>Writes the time of the event, which is now if the caller gives none.</summary>
    private static void PutTime(this JsonFragment json, DateTime? time) => json.Put(
        Keys.ClientDeviceTs,
        time is { } known ? TimeUtil.DateTimeToMillisecondsTimeStampAsLong(known) : TimeUtil.CurrentTimeStampInMilliseconds());

    private static bool CanWrite([NotNullWhen(true)] JsonFragment? json) => Preconditions.NotNull(json, "json");

    private static bool FitsInto(IReadOnlyList<string> names, Array? values, string complaint) =>
        Preconditions.True(values == null || values.Length <= names.Count, complaint, names.Count);

    /// <summary>Returns whether at least one player is given. If both kinds of ID are given, each player must have both.</summary>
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
