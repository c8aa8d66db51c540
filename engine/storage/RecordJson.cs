using System.Buffers;
using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Nexo;

/// <summary>Converts records to compact JSON and back. Can be called from any thread.</summary>
/// <remarks>
/// All public fields and properties are written under their names, including null. Enum values are written as numbers. When reading, the
/// case of names is ignored, unknown members are skipped, and members that are missing in the JSON keep their values.
/// </remarks>
public static class RecordJson
{
    private const int MaxDepth = 64;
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

    /// <summary>Reads a new record. Returns null for the JSON value null.</summary>
    /// <exception cref="JsonFormatException">The text is not valid JSON for this type.</exception>
    public static T? Read<T>(string text) =>
        ReadSafely(typeof(T), text, static (reader, type) => (T?)Serializer.Deserialize(reader, type));

    /// <summary>
    /// Reads a record from JSON, and skips values that cannot be converted to the type of their member. These members keep their initial
    /// values.
    /// </summary>
    /// <remarks>If a part of a composite value such as a position does not fit, the whole value is skipped.</remarks>
    /// <param name="onSkipped">Called with the JSON path of each skipped value.</param>
    /// <param name="onCreated">Called with each new record before its members are read, to set the initial values.</param>
    /// <exception cref="JsonFormatException">The text is not valid JSON.</exception>
    public static T? ReadValidMembers<T>(string text, Action<string> onSkipped, Action<object>? onCreated = null)
        where T : class => ReadSafely(typeof(T), text, (reader, _) =>
    {
        var serializer = CreateSerializer(onCreated);
        serializer.Error += (_, error) =>
        {
            var owner = error.CurrentObject;
            var canSkip = owner is T or IEnumerable || IsRecord(serializer.ContractResolver, owner);
            error.ErrorContext.Handled = canSkip;
            if (canSkip)
            {
                onSkipped(error.ErrorContext.Path);
            }
        };

        // The text must be read completely first, because values can only be skipped in valid JSON.
        var json = JToken.ReadFrom(reader);
        VerifyEnd(reader);
        return json.ToObject<T>(serializer);
    });

    /// <summary>
    /// Overwrites those members of a record that are present in the JSON text. If an error occurs, the members before it have already been
    /// changed.
    /// </summary>
    /// <exception cref="JsonFormatException">The text is not a valid JSON object for this record.</exception>
    public static void Populate(object record, string text) => ReadSafely(record.GetType(), text, (reader, _) =>
    {
        if (!reader.Read() || reader.TokenType != JsonToken.StartObject)
        {
            throw new JsonReaderException();
        }

        Serializer.Populate(reader, record);
        VerifyEnd(reader);
        return record;
    });

    /// <summary>
    /// Returns the names and line numbers of all JSON members that the record type does not have. Used to find misspelt names in
    /// handwritten files.
    /// </summary>
    /// <exception cref="JsonFormatException">The text is not valid JSON for this type.</exception>
    public static List<(string Name, int Line)> FindUnknown(Type record, string text)
    {
        var unknown = new List<(string, int)>();
        var serializer = CreateSerializer(onUnknownMember: (name, value) => unknown.Add((name, ((IJsonLineInfo)value).LineNumber)));
        ReadSafely(record, text, (reader, type) => serializer.Deserialize(reader, type));
        return unknown;
    }

    private static void VerifyEnd(JsonTextReader reader)
    {
        if (reader.Read())
        {
            throw new JsonReaderException();
        }
    }

    private static JsonSerializer CreateSerializer(Action<object>? onCreated = null, Action<string, JToken>? onUnknownMember = null) =>
        JsonSerializer.Create(new JsonSerializerSettings
        {
            CheckAdditionalContent = true,
            ContractResolver = new RecordResolver(onCreated, onUnknownMember),
            Culture = CultureInfo.InvariantCulture,
            DateFormatString = "yyyy-MM-dd'T'HH:mm:ss.fffffffK",
            DateParseHandling = DateParseHandling.None,
            MaxDepth = MaxDepth,
        });

    private static bool IsRecord(IContractResolver contracts, object? owner) =>
        owner is not (null or ValueType) && contracts.ResolveContract(owner.GetType()) is JsonObjectContract;

    private static T ReadSafely<T>(Type type, string text, Func<JsonTextReader, Type, T> read)
    {
        using var reader = new JsonTextReader(new StringReader(text))
        {
            ArrayPool = SharedCharPool.Instance,
            DateParseHandling = DateParseHandling.None,
            MaxDepth = MaxDepth,
        };
        try
        {
            return read(reader, type);
        }
        catch (Exception e)
        {
            // The original exception is not passed on, because its message quotes the invalid value, which may be a password.
            throw new JsonFormatException(type, e.GetType(), reader.Path, reader.LineNumber, reader.LinePosition);
        }
    }

    /// <summary>Rents the buffers for strings from a shared pool, so that they are reused.</summary>
    private sealed class SharedCharPool : IArrayPool<char>
    {
        public static readonly SharedCharPool Instance = new();

        public char[] Rent(int minimumLength) => ArrayPool<char>.Shared.Rent(minimumLength);

        public void Return(char[]? array) => ArrayPool<char>.Shared.Return(array!);
    }

    /// <summary>Replaces the initial content of lists and dictionaries when reading, instead of adding to it.</summary>
    private sealed class RecordResolver(Action<object>? onCreated, Action<string, JToken>? onUnknownMember) : DefaultContractResolver
    {
        protected override JsonObjectContract CreateObjectContract(Type objectType)
        {
            var contract = base.CreateObjectContract(objectType);
            if (onCreated != null)
            {
                contract.OnDeserializingCallbacks.Add((record, _) => onCreated(record));
            }

            if (onUnknownMember != null)
            {
                contract.ExtensionDataSetter = (_, name, value) => onUnknownMember(name, (JToken)value!);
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

        /// <summary>Returns a value provider that accesses a field by reflection.</summary>
        /// <remarks>
        /// By default, the library would compile a method for each field at startup, which costs more time than it saves.
        /// </remarks>
        protected override IValueProvider CreateMemberValueProvider(MemberInfo member) =>
            member is FieldInfo ? new ReflectionValueProvider(member) : base.CreateMemberValueProvider(member);
    }
}

/// <summary>Thrown when JSON could not be read. Names the position of the error but never quotes a value.</summary>
public sealed class JsonFormatException(Type record, Type cause, string path, int line, int position)
    : FormatException($"Cannot read {record.Name} from JSON: {cause.Name} at '{path}', line {line}, position {position}.")
{
    /// <summary>The path of the member that could not be read, such as "orders[2].id".</summary>
    public string Path { get; } = path;

    /// <summary>The line of the value that could not be read, starting at 1.</summary>
    public int Line { get; } = line;
}
