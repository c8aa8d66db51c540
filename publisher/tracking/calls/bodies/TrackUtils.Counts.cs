using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Keys = Quenza.Qdk.Durezazi.Duvaz.TrackServiceConstants;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Writes counters, measurements and device information.</content>
public static partial class TrackUtils
{
    public static bool WriteCount(
        JsonFragment? json,
        string? counter,
        long? value,
        Taxonomy? taxonomy,
        string? attribute,
        bool? sampleByUser,
        double? sampleRate,
        DateTime? overrideFromTime,
        string? overrideAppId)
    {
        if (!(CheckNotNull(json) && Preconditions.NotNullOrEmpty(counter, "!string.IsNullOrEmpty(counter)")))
        {
            return false;
        }

        json.Put(Keys.Counter, counter);
        json.PutEventTime(overrideFromTime);
        if (value == null)
        {
            json.PutNull(Keys.Value);
        }
        else
        {
            json.Put(Keys.Value, value.Value);
        }

        json.PutIfSet(Keys.Attribute, attribute);
        json.PutIfSet(Keys.SampleByUser, sampleByUser);
        json.PutIfSet(Keys.SampleRate, sampleRate);
        json.PutIfSet(Keys.OverrideAppId, overrideAppId);
        WriteTaxonomy(json, taxonomy);
        return true;
    }

    public static bool WriteCountDetail(
        JsonFragment? json, string?[]? stringValues, int[]? numberValues, bool? sampleByUser, double? sampleRate, DateTime? clientDeviceTs)
    {
        if (!(CheckNotNull(json)
            && HasEnoughNames(TrackServiceConstants.StringNames, stringValues, "stringValues length should not exceed {0} if set")
            && HasEnoughNames(TrackServiceConstants.NumberNames, numberValues, "numberValues length should not exceed {0} if set")))
        {
            return false;
        }

        json.PutEventTime(clientDeviceTs);
        json.PutIfSet(Keys.SampleByUser, sampleByUser);
        json.PutIfSet(Keys.SampleRate, sampleRate);
        for (var i = 0; i < stringValues?.Length; i++)
        {
            json.Put(TrackServiceConstants.StringNames[i], stringValues[i]);
        }

        for (var i = 0; i < numberValues?.Length; i++)
        {
            json.Put(TrackServiceConstants.NumberNames[i], numberValues[i]);
        }

        return true;
    }

    public static bool WritePerf(
        JsonFragment? json,
        PerfMetric metric,
        int? value,
        Taxonomy? taxonomy,
        bool? sampleByUser,
        double? sampleRate,
        DateTime? clientDeviceTs)
    {
        if (!CheckNotNull(json))
        {
            return false;
        }

        json.PutEventTime(clientDeviceTs);
        json.Put(Keys.Metric, TrackEnums.StringValue(metric));
        json.PutIfSet(Keys.Value, value);
        json.PutIfSet(Keys.SampleByUser, sampleByUser);
        json.PutIfSet(Keys.SampleRate, sampleRate);
        WriteTaxonomy(json, taxonomy);
        return true;
    }

    public static bool WriteLanguage(
        JsonFragment? json,
        string? language,
        int? value1,
        int? value2,
        Taxonomy? taxonomy,
        bool? isChanged,
        DateTime? clientDeviceTs)
    {
        if (!(CheckNotNull(json) && Preconditions.NotNullOrEmpty(language, "!string.IsNullOrEmpty(language)")))
        {
            return false;
        }

        json.Put(Keys.Language, language);
        json.PutEventTime(clientDeviceTs);
        json.PutIfSet(Keys.Value1, value1);
        json.PutIfSet(Keys.Value2, value2);
        json.PutIfSet(Keys.IsChanged, isChanged);
        WriteTaxonomy(json, taxonomy);
        return true;
    }

    public static bool WriteMilestone(JsonFragment? json, string? milestone, string? value, DateTime? clientDeviceTs)
    {
        if (!(CheckNotNull(json) && Preconditions.NotNullOrEmpty(milestone, "!string.IsNullOrEmpty(milestone)")))
        {
            return false;
        }

        json.Put(Keys.Milestone, milestone);
        json.Put(Keys.Value, value);
        json.PutEventTime(clientDeviceTs);
        return true;
    }

    public static bool WriteLevel(JsonFragment? json, int level, DateTime? clientDeviceTs)
    {
        if (!CheckNotNull(json))
        {
            return false;
        }

        json.Put(Keys.Level, level);
        json.PutEventTime(clientDeviceTs);
        return true;
    }

    public static bool WriteUserAgent(
        JsonFragment? json,
        string? userAgent,
        string? browser,
        string? version,
        string? os,
        string? locale,
        DateTime? clientDeviceTs)
    {
        if (!(CheckNotNull(json) && Preconditions.NotNullOrEmpty(userAgent, "!string.IsNullOrEmpty(userAgent)")))
        {
            return false;
        }

        json.Put(Keys.UserAgent, userAgent);
        json.PutEventTime(clientDeviceTs);
        json.PutIfSet(Keys.Browser, browser);
        json.PutIfSet(Keys.Version, version);
        json.PutIfSet(Keys.Os, os);
        json.PutIfSet(Keys.Locale, locale);
        return true;
    }
}
