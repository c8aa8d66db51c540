using System.Diagnostics.CodeAnalysis;
using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Keys = Quenza.Qdk.Durezazi.Duvaz.TrackServiceConstants;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Writes the fields of track calls as members of a JSON object.</summary>
/// <remarks>
/// If an argument is invalid, the methods log the reason, write nothing and return false. An undefined enum value is also logged, but
/// written as an empty string.
/// </remarks>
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

    /// <summary>Returns whether the array is not empty and contains only fields that can be encrypted.</summary>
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
        if (value == null)
        {
            return;
        }

        if (asText)
        {
            json.Put(key, StringUtil.ToStringInvariant(value.Value));
        }
        else
        {
            json.Put(key, value.Value);
        }
    }

    /// <summary>Writes a number. Omits NaN and infinity, because they would make the whole request unreadable.</summary>
    public static void PutIfSet(this JsonFragment json, string key, double? value)
    {
        if (value != null && double.IsFinite(value.Value))
        {
            json.Put(key, value.Value);
        }
    }

    public static void PutIfSet(this JsonFragment json, string key, bool? value, bool asText = false)
    {
        if (value == null)
        {
            return;
        }

        if (asText)
        {
            json.Put(key, value.Value ? "true" : "false");
        }
        else
        {
            json.Put(key, value.Value);
        }
    }

    /// <summary>Writes a time as a timestamp in milliseconds, unless the time is null.</summary>
    public static void PutIfSet(this JsonFragment json, string key, DateTime? value)
    {
        if (value != null)
        {
            json.Put(key, value.Value);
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

    /// <summary>Writes the time of the event. If the caller does not specify a time, writes the current time.</summary>
    private static void PutEventTime(this JsonFragment json, DateTime? time)
    {
        var timestamp = time == null
            ? TimeUtil.CurrentTimeStampInMilliseconds()
            : TimeUtil.DateTimeToMillisecondsTimeStampAsLong(time.Value);
        json.Put(Keys.ClientDeviceTs, timestamp);
    }

    private static bool CheckNotNull([NotNullWhen(true)] JsonFragment? json) => Preconditions.NotNull(json, nameof(json));

    private static bool HasEnoughNames(IReadOnlyList<string> names, Array? values, string errorFormat) =>
        Preconditions.True(values == null || values.Length <= names.Count, errorFormat, names.Count);

    /// <summary>
    /// Returns whether at least one player is specified. If both arrays are specified, they must have the same length.
    /// </summary>
    private static bool HasPlayers(Qid[]? qids, Pid[]? playerIds, string qidsName, string playerIdsName)
    {
        var hasPlayers = qids is { Length: > 0 } || playerIds is { Length: > 0 };
        if (!Preconditions.True(hasPlayers, "{0} and {1} cannot both be null", qidsName, playerIdsName))
        {
            return false;
        }

        var haveSameLength = qids == null || playerIds == null || qids.Length == playerIds.Length;
        return Preconditions.True(haveSameLength, "Length of {0} and {1} arrays should be the same", qidsName, playerIdsName);
    }

    /// <summary>
    /// Returns whether the arrays have the same length, or one of them is null or empty. If not, logs the error message.
    /// </summary>
    private static bool HaveSameLengthIfSet(Qid[]? qids, Pid[]? playerIds, string errorMessage)
    {
        var isAnyEmpty = qids is not { Length: > 0 } || playerIds is not { Length: > 0 };
        return Preconditions.True(isAnyEmpty || qids!.Length == playerIds!.Length, errorMessage);
    }
}
