using System.Buffers;
using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Nexo;

/// <summary>
/// Turns records into compact JSON and back: public fields and properties under their names, nulls written, enumerations as
/// numbers. Reading matches names without regard to case, ignores members that the record lacks, and leaves what the text does
/// not mention as it was. May be used from any thread.
/// </summary>
public static class RecordJson
{
    private const int DeepestNesting = 64;
    private static readonly JsonSerializer Serializer = CreateSerializer();

    public static string Write(object? value)
    {
        var text = new StringBuilder(256);
        using (var writer = new StringWriter(text, CultureInfo.InvariantCulture))
        {
            Serializer.Serialize(writer, value);
        }

        return text.ToString();
    }

    /// <summary>A new record; null for the JSON null.</summary>
    /// <exception cref="JsonFormatException">The text is no JSON of such a record.</exception>
    public static T? Read<T>(string text) => Guarded(typeof(T), text, static (reader, type) => (T?)Serializer.Deserialize(reader, type));

    /// <summary>
    /// Reads a record of which some values may not fit: each is left out and named, and its member stays as the record begins. Half a
    /// value of several parts, such as a place, is worth nothing and left out whole.
    /// </summary>
    /// <param name="onBegun">Gets each record before its members, to set what stands for those that do not fit.</param>
    /// <exception cref="JsonFormatException">The text is no JSON at all.</exception>
    public static T? ReadWhatFits<T>(string text, Action<string> onLeftOut, Action<object>? onBegun = null)
        where T : class => Guarded(typeof(T), text, (reader, _) =>
    {
        var serializer = CreateSerializer(onBegun);
        serializer.Error += (_, error) =>
        {
            error.ErrorContext.Handled = error.CurrentObject is T or IEnumerable || IsRecord(serializer.ContractResolver, error.CurrentObject);
            if (error.ErrorContext.Handled)
            {
                onLeftOut(error.ErrorContext.Path);
            }
        };

        // Only a text that was read to its end has values that can be left out.
        var whole = JToken.ReadFrom(reader);
        return reader.Read() ? throw new JsonReaderException() : whole.ToObject<T>(serializer);
    });

    /// <summary>Overwrites those members of a record that the text mentions. After an error, members before it have their new values.</summary>
    /// <exception cref="JsonFormatException">The text is no JSON object that fits the record.</exception>
    public static void Fill(object record, string text) => Guarded(record.GetType(), text, (reader, _) =>
    {
        if (!reader.Read() || reader.TokenType != JsonToken.StartObject)
        {
            throw new JsonReaderException();
        }

        Serializer.Populate(reader, record);
        return reader.Read() ? throw new JsonReaderException() : record;
    });

    /// <summary>The members of a text that the record lacks, each with its line. Whoever writes texts by hand may have misspelt them.</summary>
    /// <exception cref="JsonFormatException">The text is no JSON of such a record.</exception>
    public static List<(string Name, int Line)> FindUnknown(Type record, string text)
    {
        var unknown = new List<(string, int)>();
        var serializer = CreateSerializer(onUnknown: (name, value) => unknown.Add((name, ((IJsonLineInfo)value).LineNumber)));
        Guarded(record, text, (reader, type) => serializer.Deserialize(reader, type));
        return unknown;
    }

    private static JsonSerializer CreateSerializer(Action<object>? onBegun = null, Action<string, JToken>? onUnknown = null) => JsonSerializer.Create(new JsonSerializerSettings
    {
        CheckAdditionalContent = true,
        ContractResolver = new RecordResolver(onBegun, onUnknown),
        Culture = CultureInfo.InvariantCulture,
        DateFormatString = "yyyy-MM-dd'T'HH:mm:ss.fffffffK",
        DateParseHandling = DateParseHandling.None,
        MaxDepth = DeepestNesting,
    });

    private static bool IsRecord(IContractResolver contracts, object? owner) =>
        owner is not (null or ValueType) && contracts.ResolveContract(owner.GetType()) is JsonObjectContract;

    private static T Guarded<T>(Type type, string text, Func<JsonTextReader, Type, T> read)
    {
        using var reader = new JsonTextReader(new StringReader(text))
        {
            ArrayPool = SharedCharacters.Instance,
            DateParseHandling = DateParseHandling.None,
            MaxDepth = DeepestNesting,
        };
        try
        {
            return read(reader, type);
        }
        catch (Exception e)
        {
            // The error itself quotes what it could not read, which may be a password. It must not travel on.
            throw new JsonFormatException(type, e.GetType(), reader.Path, reader.LineNumber, reader.LinePosition);
        }
    }

    /// <summary>Reading takes room for the longest text in it, which the next reading can use again.</summary>
    private sealed class SharedCharacters : IArrayPool<char>
    {
        public static readonly SharedCharacters Instance = new();

        public char[] Rent(int minimumLength) => ArrayPool<char>.Shared.Rent(minimumLength);

        public void Return(char[]? array) => ArrayPool<char>.Shared.Return(array!);
    }

    /// <summary>Lists and maps that a constructor has filled are replaced by those of the text, not extended.</summary>
    private sealed class RecordResolver(Action<object>? onBegun, Action<string, JToken>? onUnknown) : DefaultContractResolver
    {
        protected override JsonObjectContract CreateObjectContract(Type objectType)
        {
            var contract = base.CreateObjectContract(objectType);
            if (onBegun != null)
            {
                contract.OnDeserializingCallbacks.Add((record, _) => onBegun(record));
            }

            if (onUnknown != null)
            {
                contract.ExtensionDataSetter = (_, name, value) => onUnknown(name, (JToken)value!);
                contract.ExtensionDataValueType = typeof(JToken);
            }

            return contract;
        }

        protected override JsonProperty CreateProperty(MemberInfo member, MemberSerialization memberSerialization)
        {
            var property = base.CreateProperty(member, memberSerialization);
            if (property.Writable && typeof(IEnumerable).IsAssignableFrom(property.PropertyType))
            {
                property.ObjectCreationHandling ??= ObjectCreationHandling.Replace;
            }

            return property;
        }

        /// <summary>The library would compile a method for each field at each start, which takes longer than all that it saves.</summary>
        protected override IValueProvider CreateMemberValueProvider(MemberInfo member) =>
            member is FieldInfo ? new ReflectionValueProvider(member) : base.CreateMemberValueProvider(member);
    }
}

/// <summary>Says where a JSON text could not be read, and quotes nothing of its values.</summary>
public sealed class JsonFormatException(Type record, Type cause, string path, int line, int position)
    : FormatException($"This is no JSON of {record.Name}: {cause.Name} at '{path}', line {line}, position {position}.")
{
    /// <summary>The member at which reading ended, such as "orders[2].id".</summary>
    public string Path { get; } = path;
}
