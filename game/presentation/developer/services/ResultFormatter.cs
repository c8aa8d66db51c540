using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Nexo;
using Quenza.Core.Net;
using Quenza.Core.Util;

namespace Vrelworks.Orchado;

/// <summary>Formats any service result as text without its secrets, and stores its values as suggestions for later calls.</summary>
internal sealed class ResultFormatter(ValueHistory valueHistory)
{
    private const int MaxDepth = 8;

    /// <param name="name">The name under which the result is stored if it is a single value.</param>
    public string Format(object? result, string name) => ToJson(result, name, depth: 0) switch
    {
        JValue { Value: null } => "Nothing",
        JValue { Value: string text } => text,
        var json => json.ToString(Formatting.Indented),
    };

    private JToken ToJson(object? value, string path, int depth) => value switch
    {
        null => JValue.CreateNull(),
        JValue json => ToJson(json.Value, path, depth),
        Result { IsSuccessful: false } failure => DescribeError(failure.ErrorInfo!, depth),
        Result success when FindValueProperty(success) is { } property => ToJson(property.GetValue(success), path, depth),
        IEither<object, object> either => either.Match(left => ToJson(left, path, depth), right => ToJson(right, path, depth)),
        byte[] bytes => ToJson(DecodeText(bytes), path, depth),
        string text when FindMaskedJson(text) is { } json => json,
        Result when !HasShownProperties(value) => "Done",
        string or IFormattable or bool => FormatValue(value, path),
        _ when ValueParser.IsId(value.GetType()) => FormatValue(value, path),
        IDictionary dictionary => DictionaryToJson(dictionary, path, depth),
        IEnumerable list => new JArray(list.Cast<object?>().Select(element => ToJson(element, path, depth + 1))),
        _ when depth > MaxDepth || !HasShownProperties(value) => $"{value}",
        _ => ObjectToJson(value, depth),
    };

    private JObject DictionaryToJson(IDictionary dictionary, string path, int depth) => new(dictionary.Keys.Cast<object>().Select(
        key => new JProperty(FormatKey(key), ToJson(dictionary[key], $"{path}.{key}", depth + 1))));

    private JObject ObjectToJson(object value, int depth) => new(GetShownProperties(value).Select(
        property => new JProperty(property.Name, ToJson(property.GetValue(value), $"{value.GetType().Name}.{property.Name}", depth + 1))));

    /// <summary>Parses a string as a JSON object and masks its secrets. Returns null if the string is not a valid JSON object.</summary>
    private static JToken? FindMaskedJson(string text)
    {
        if (!text.StartsWith('{'))
        {
            return null;
        }

        var maskedText = SecretMask.MaskJson(text);
        var isInvalid = maskedText.EndsWith('…');
        return isInvalid ? null : JToken.Parse(maskedText);
    }

    /// <summary>
    /// Decodes bytes as text, because servers nearly always send text. For binary data, returns only the number of bytes.
    /// </summary>
    private static string DecodeText(byte[] bytes)
    {
        var text = Encoding.UTF8.GetString(bytes);
        var isText = !text.Contains('\uFFFD', StringComparison.Ordinal);
        return isText ? text : $"{bytes.Length} bytes of binary data";
    }

    /// <summary>Converts an error to JSON. Leaves out a message that is itself JSON, because it only repeats the error.</summary>
    private JToken DescribeError(ErrorInfo errorInfo, int depth)
    {
        var error = ToJson(errorInfo.Error, "", depth + 1);
        var isMessageJson = errorInfo.Message.StartsWith('{');
        return isMessageJson ? error : new JObject(new JProperty("Error", error), new JProperty("Message", errorInfo.Message));
    }

    /// <summary>Converts a dictionary key to a string. A key that is a record becomes JSON, in which secrets are masked.</summary>
    private static string FormatKey(object key)
    {
        var text = $"{key}";
        return text.StartsWith('{') ? SecretMask.MaskJson(text) : text;
    }

    private static PropertyInfo? FindValueProperty(Result success) =>
        success.GetType().GetProperty("SuccessValue") ?? success.GetType().GetProperty("ResponseValue");

    private static bool HasShownProperties(object value) => GetShownProperties(value).Any();

    /// <summary>Returns the properties of a result that are worth showing.</summary>
    /// <remarks>
    /// Leaves out the HTTP request and response, which the page "Traffic" shows, and the properties that only say that the call has
    /// succeeded.
    /// </remarks>
    private static IEnumerable<PropertyInfo> GetShownProperties(object value) =>
        value.GetType().GetProperties(BindingFlags.Public | BindingFlags.Instance).Where(static property =>
            property.GetIndexParameters().Length == 0
            && property.DeclaringType!.Name.Split('`')[0] != nameof(Result)
            && property.PropertyType != typeof(WebRequestBase)
            && property.PropertyType != typeof(IWebResponse));

    /// <summary>Converts a single value to JSON, and stores it as a suggestion for later input. Secrets are masked.</summary>
    private JToken FormatValue(object value, string path)
    {
        var text = Convert.ToString(value, CultureInfo.InvariantCulture)!;
        valueHistory.Store(path, text);
        if (ValueHistory.IsSecret(path))
        {
            return SecretMask.Mask;
        }

        var isJsonValue = value is IConvertible and not (Enum or DateTime);
        return isJsonValue ? new JValue(value) : text;
    }
}
