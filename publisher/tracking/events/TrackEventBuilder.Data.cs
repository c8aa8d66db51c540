/*
 * Collects the event's members in _data, which Build later serializes, so values have to be added
 * before Build is called. The typed overloads decide whether a value counts as set and how it is
 * represented, and then pass it to Datum, the only method here that writes to _data. If the
 * constructor rejected the event's name or version, _data is null and the values are ignored. The
 * methods return the builder to allow chaining.
 */
using System.Globalization;
using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Adds the event's data. Null values are omitted.</content>
public partial class TrackEventBuilder
{
    public TrackEventBuilder Datum(string? key, object? value)
    {
        if (Preconditions.NotNullOrEmpty(key, nameof(key)) && value != null && _data != null)
        {
            // The indexer replaces an earlier value instead of throwing: after Datum("a", 1) and
            // Datum("a", 2), "a" is 2. A later Datum("a", null) leaves it at 2.
            _data[key!] = value;
        }

        return this;
    }

    public TrackEventBuilder DatumIfSet(string? key, object? value) => value == null ? this : Datum(key, value);

    public TrackEventBuilder DatumIfSet(string? key, long? value, bool asString = false) => AddNumber(key, value, asString);

    public TrackEventBuilder DatumIfSet(string? key, double? value, bool asString = false) => AddNumber(key, value, asString);

    public TrackEventBuilder DatumIfSet(string? key, bool? value, bool asString = false)
    {
        if (value == null || !asString)
        {
            // The cast selects the object overload. Without it, this overload would call itself
            // endlessly. A bool? without a value is boxed as null and therefore omitted.
            return DatumIfSet(key, (object?)value);
        }

        // Written out because bool.ToString returns "True" and "False" with capitals.
        return Datum(key, value.Value ? "true" : "false");
    }

    public TrackEventBuilder DatumIfSet(string? key, string? value) => string.IsNullOrEmpty(value) ? this : Datum(key, value);

    /// <summary>
    /// A null value is stored as "", so the key is present in the event, whereas DatumIfSet omits
    /// both null and empty strings. "Not set" refers to the value: an earlier value of the key is
    /// overwritten.
    /// </summary>
    public TrackEventBuilder DatumSetEmptyIfNotSet(string? key, string? value) => Datum(key, value ?? "");

    public TrackEventBuilder DatumIfSet(string? key, Snuid? value) => DatumIfSet(key, value?.ToString());

    public TrackEventBuilder DatumIfSet(string? key, Snid? value, bool asString = false) => AddNumber(key, (int?)value, asString);

    public TrackEventBuilder DatumIfSet(string? key, Qid? value, bool asString = false) => AddNumber(key, value?.Value, asString);

    public TrackEventBuilder DatumIfSet(string? key, Pid? value, bool asString = false) => AddNumber(key, value?.Value, asString);

    public TrackEventBuilder DatumIfSet(string? key, ClientId? value, bool asString = false) => AddNumber(key, (int?)value, asString);

    /// <summary>Adds a date without the time of day. The default value of <see cref="DateTime"/> is omitted.</summary>
    public TrackEventBuilder DatumIfSet(string? key, DateTime date) =>
        date.Ticks == 0 ? this : Datum(key, date.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture));

    /// <summary>
    /// Takes an object because a nullable number without a value is boxed as null, so one check
    /// covers all the numeric overloads. With asString, 42 is stored as the text "42", otherwise as
    /// a number.
    /// </summary>
    private TrackEventBuilder AddNumber(string? key, object? number, bool asString)
    {
        if (number == null)
        {
            return this;
        }

        return Datum(key, asString ? ConvertInvariant.ToString(number) : number);
    }
}
