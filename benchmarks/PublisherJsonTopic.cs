/*
 * Writes, reads, skips and validates the same JSON body with both libraries. The body comes from
 * WriteWithFragment, and both kinds of reader consume it. Each .NET measurement runs first,
 * because its time sets the limit for the publisher's classes. The two writing methods must stay
 * in step, member by member, or the comparison loses its meaning.
 */
using System.Buffers;
using System.Text;
using System.Text.Json;
using Quenza.Core.JsonUtil;

namespace Benchmarks;

/// <summary>Compares the publisher's JSON classes with those of .NET, for a request body with 2,000 tracking events.</summary>
internal sealed class PublisherJsonTopic : Topic
{
    private const int EventCount = 2000;
    /// <summary>
    /// A .NET time of 2 ms allows the publisher's class 6 ms.
    /// </summary>
    private const int AllowedFactor = 3;

    public override string Name => "publisher JSON: a request with 2,000 tracking events, compared with .NET";

    public override void Run(ResultTable table)
    {
        var body = WriteWithFragment();
        // Encoded once, so that skipping with .NET is timed on ready bytes, while JsonReader gets
        // the string.
        var bytes = Encoding.UTF8.GetBytes(body);
        Console.WriteLine($"  the body has {bytes.Length:N0} bytes");

        var writeTime = table.Measure("write: .NET", () => WriteWithLibrary());
        table.Measure("write: JsonFragment", () => WriteWithFragment(), Math.Round(writeTime * AllowedFactor, 1));

        var readTime = table.Measure("read into objects: .NET", () => ReadWithLibrary(body));
        table.Measure("read into objects: JsonReader", () => new JsonReader(body).ReadObject(), Math.Round(readTime * AllowedFactor, 1));
        table.Measure("read into objects: Json.Deserialize", () => Json.Deserialize(body), Math.Round(readTime * AllowedFactor, 1));

        var skipTime = table.Measure("skip: .NET", () => SkipWithLibrary(bytes));
        table.Measure("skip: JsonReader", () => new JsonReader(body).IgnoreObject(), Math.Round(skipTime * AllowedFactor, 1));
        // There is no .NET counterpart here, so this time is reported without a limit.
        table.Measure("validate existing JSON: JsonFragment", () => _ = new JsonFragment(body));
    }

    private static string WriteWithFragment()
    {
        var json = new JsonFragment();
        json.ArrayBegin(EventCount);
        for (var i = 0; i < EventCount; i++)
        {
            json.ObjectBegin();
            json.Put("eventName", "count.package_version");
            json.Put("eventVersion", "1.0.1");
            json.ObjectKey("data");
            json.ObjectBegin();
            // The quotation marks make the writer escape characters, and the accented letter in
            // the next value takes two bytes in UTF-8.
            json.Put("counter", "harvest \"golden\" wheat");
            json.Put("kingdom", "farm/field/première");
            json.PutNull("phylum");
            json.Put("sessionId", 1_772_442_000_123L + i);
            // These values lie above 2^53, where a double can no longer hold every integer, so
            // they exercise writing a long exactly. As doubles, neighbouring events would get the
            // same value.
            json.Put("appLoadId", 72_057_594_037_927_936L + i);
            json.Put("level", i % 50);
            json.Put("value", i * 0.37);
            json.Put("isAutoCollected", i % 2 == 0);
            json.Put("installedFrom", "the store where the player found the game, as the device tells it");
            json.Put("deviceModel", "a tablet of some size and of some maker, seventh generation");
            json.Put("clientDeviceTs", 1_772_442_000_123L + (i * 1000L));
            // Closes the nested "data" object; the next call closes the event.
            json.ObjectEnd();
            json.ObjectEnd();
        }

        json.ArrayEnd();
        return json.ToString();
    }

    private static string WriteWithLibrary()
    {
        var buffer = new ArrayBufferWriter<byte>();
        // Leaving this block disposes the writer, which flushes it. Reading the buffer before that
        // could miss the end of the JSON.
        using (var json = new Utf8JsonWriter(buffer))
        {
            json.WriteStartArray();
            for (var i = 0; i < EventCount; i++)
            {
                json.WriteStartObject();
                json.WriteString("eventName", "count.package_version");
                json.WriteString("eventVersion", "1.0.1");
                json.WriteStartObject("data");
                json.WriteString("counter", "harvest \"golden\" wheat");
                json.WriteString("kingdom", "farm/field/première");
                json.WriteNull("phylum");
                json.WriteNumber("sessionId", 1_772_442_000_123L + i);
                json.WriteNumber("appLoadId", 72_057_594_037_927_936L + i);
                json.WriteNumber("level", i % 50);
                json.WriteNumber("value", i * 0.37);
                json.WriteBoolean("isAutoCollected", i % 2 == 0);
                json.WriteString("installedFrom", "the store where the player found the game, as the device tells it");
                json.WriteString("deviceModel", "a tablet of some size and of some maker, seventh generation");
                json.WriteNumber("clientDeviceTs", 1_772_442_000_123L + (i * 1000L));
                json.WriteEndObject();
                json.WriteEndObject();
            }

            json.WriteEndArray();
        }

        // Converting to a string keeps the comparison fair, because JsonFragment also delivers a
        // string.
        return Encoding.UTF8.GetString(buffer.WrittenSpan);
    }

    private static object? ReadWithLibrary(string body)
    {
        // The encoding happens inside the measurement, since the publisher's readers start from a
        // string too.
        var reader = new Utf8JsonReader(Encoding.UTF8.GetBytes(body));
        // A new reader stands before the first token, and ReadValue expects to stand on one.
        reader.Read();
        return ReadValue(ref reader);
    }

    /// <summary>
    /// Builds a value recursively from the token the reader stands on, and leaves the reader on the
    /// value's last token. The reader is a struct passed by reference, because a copy would lose
    /// the progress made in nested calls.
    /// </summary>
    private static object? ReadValue(ref Utf8JsonReader reader)
    {
        switch (reader.TokenType)
        {
            case JsonTokenType.StartObject:
                var members = new Dictionary<string, object?>();
                // The loop ends at the token that closes the object, since after each value comes
                // either another name or that end.
                while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
                {
                    var key = reader.GetString()!;
                    reader.Read();
                    // The indexer lets the last of several equal keys win, where Add would throw.
                    members[key] = ReadValue(ref reader);
                }

                return members;
            case JsonTokenType.StartArray:
                var elements = new List<object?>();
                // Reading happens in the condition, so an empty array ends at once and yields an
                // empty list.
                while (reader.Read() && reader.TokenType != JsonTokenType.EndArray)
                {
                    elements.Add(ReadValue(ref reader));
                }

                return elements;
            case JsonTokenType.String:
                return reader.GetString();
            case JsonTokenType.Number:
                return reader.GetDouble();
            case JsonTokenType.Null:
                return null;
            default:
                // Only true and false are left in valid JSON at this point; GetBoolean throws for
                // any other token.
                return reader.GetBoolean();
        }
    }

    private static void SkipWithLibrary(byte[] bytes)
    {
        var reader = new Utf8JsonReader(bytes);
        reader.Read();
        // On the start of the array, Skip moves to its matching end without creating any objects.
        reader.Skip();
    }
}
