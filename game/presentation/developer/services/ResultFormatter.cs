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

/// <summary>Formats any result of a service as text without its secrets, and stores its values as suggestions for later calls.</summary>
internal sealed class ResultFormatter(ValueHistory valueHistory)
{
    private const int MaxDepth = 8;

    /// <param name="name">The name under which the result is stored if it is a single value.</param>
    public string Format(object? result, string name) => Tree(result, name, 0) switch
    {
        JValue { Value: null } => "Nothing",
        JValue { Value: string text } => text,
        var tree => tree.ToString(Formatting.Indented),
    };

    private JToken Tree(object? value, string path, int depth) => value switch
    {
        null => JValue.CreateNull(),
        JValue plain => Tree(plain.Value, path, depth),
        Result { IsSuccessful: false } failure => DescribeError(failure.ErrorInfo!, depth),
        Result success when FindValueProperty(success) is { } property => Tree(property.GetValue(success), path, depth),
        IEither<object, object> either => either.Match(left => Tree(left, path, depth), right => Tree(right, path, depth)),
        byte[] raw => Tree(DecodeText(raw), path, depth),
        string json when json.StartsWith('{') && SecretMask.MaskJson(json) is var masked && !masked.EndsWith('…') => JToken.Parse(masked),
        Result when !GetShownProperties(value).Any() => "Done",
        string or IFormattable or bool => FormatValue(value, path),
        ValueType when value.GetType().GetConstructor([typeof(string)]) != null => FormatValue(value, path),
        IDictionary map => new JObject(map.Keys.Cast<object>().Select(key => new JProperty(FormatKey(key), Tree(map[key], $"{path}.{key}", depth + 1)))),
        IEnumerable list => new JArray(list.Cast<object?>().Select(entry => Tree(entry, path, depth + 1))),
        _ when depth > MaxDepth || !GetShownProperties(value).Any() => $"{value}",
        _ => new JObject(GetShownProperties(value).Select(member => new JProperty(
            member.Name, Tree(member.GetValue(value), $"{value.GetType().Name}.{member.Name}", depth + 1)))),
    };

    /// <summary>Decodes bytes as text, because servers nearly always send text.</summary>
    private static string DecodeText(byte[] raw) => Encoding.UTF8.GetString(raw) is var text && text.Contains('\uFFFD', StringComparison.Ordinal)
        ? $"{raw.Length} bytes that are no text"
        : text;

    /// <summary>Describes an error. A message that is JSON is left out, because it only repeats the error.</summary>
    private JToken DescribeError(ErrorInfo failure, int depth)
    {
        var error = Tree(failure.Error, "", depth + 1);
        return failure.Message.StartsWith('{') ? error : new JObject(new JProperty("Error", error), new JProperty("Message", failure.Message));
    }

    /// <summary>Returns the text of a dictionary key. Records that are used as keys return JSON, which may contain secrets.</summary>
    private static string FormatKey(object key) => $"{key}" is var text && text.StartsWith('{') ? SecretMask.MaskJson(text) : text;

    private static PropertyInfo? FindValueProperty(Result success) =>
        success.GetType().GetProperty("SuccessValue") ?? success.GetType().GetProperty("ResponseValue");

    /// <summary>
    /// Returns the properties of a result that are worth showing. Leaves out the HTTP request and response, which the page "Traffic" shows,
    /// and the properties that only say that the call has succeeded.
    /// </summary>
    private static IEnumerable<PropertyInfo> GetShownProperties(object value) =>
        value.GetType().GetProperties(BindingFlags.Public | BindingFlags.Instance).Where(static property =>
            property.GetIndexParameters().Length == 0
            && property.DeclaringType!.Name.Split('`')[0] != nameof(Result)
            && property.PropertyType != typeof(WebRequestBase)
            && property.PropertyType != typeof(IWebResponse));

    private JToken FormatValue(object value, string path)
    {
        var text = Convert.ToString(value, CultureInfo.InvariantCulture)!;
        valueHistory.Store(path, text);
        return ValueHistory.IsSecret(path) ? SecretMask.Mask
            : value is IConvertible and not (Enum or DateTime) ? new JValue(value)
            : text;
    }
}
