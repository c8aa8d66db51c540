/*
 * Turns the answer of a service into text for display. Read separates failures from successes,
 * Write treats plain text and objects differently, and Tree walks through objects by reflection,
 * going back to Read for a Result inside them. On the way, Tree stores each simple value in the
 * recollection under its place, such as "Type.Property".
 */
using System.Collections;
using System.Globalization;
using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Nexo;
using Quenza.Core.Net;
using Quenza.Core.Util;

namespace Vrelworks.Orchado;

/// <summary>Writes down any answer of a service, secrets hidden, and remembers its values for the next call.</summary>
internal sealed class AnswerReader(Recollection recollection)
{
    /// <summary>
    /// Objects below this depth are written with ToString, which stops long chains of properties.
    /// Lists and maps count as levels too.
    /// </summary>
    private const int Deepest = 8;

    /// <summary>
    /// The failure case must come first, because the second case matches any Result. A success
    /// without a value reads "Done".
    /// </summary>
    public string Read(object? answer) => answer switch
    {
        Result { IsSuccessful: false } failure => Describe(failure.ErrorInfo!),
        Result success => ValueOf(success) is { } value ? Write(value) : "Done",
        _ => Write(answer),
    };

    /// <summary>The message of some errors is the error once more, as JSON.</summary>
    private string Describe(ErrorInfo failure) => failure.Message.StartsWith('{') ? Write(failure.Error) : $"{failure.Message}\n{Write(failure.Error)}";

    /// <summary>
    /// Looked up by name, because the static type Result does not reveal the value. Gives null if
    /// neither property exists.
    /// </summary>
    private static object? ValueOf(Result success) =>
        (success.GetType().GetProperty("SuccessValue") ?? success.GetType().GetProperty("ResponseValue"))?.GetValue(success);

    /// <summary>
    /// "Player.Name" gives "Name". Without a dot, LastIndexOf returns -1 and the whole text
    /// remains.
    /// </summary>
    private static string NameOf(string place) => place[(place.LastIndexOf('.') + 1)..];

    /// <summary>
    /// Text skips Tree, so nothing from it is added to the recollection.
    /// </summary>
    private string Write(object? value) =>
        value is string text ? ReadableJson.Of(SecretMask.Json(text) is { Length: > 1 } json ? json : text) : Tree(value, "", 0).ToString(Formatting.Indented);

    private JToken Tree(object? value, string place, int depth)
    {
        switch (value)
        {
            case null:
                return JValue.CreateNull();
            case Result result:
                return Read(result);
            // Must precede the IEnumerable case, because a string is a sequence as well. The
            // second label covers ID structs that can be made from a string.
            case string or IFormattable or bool:
            case { } id when id.GetType() is { IsValueType: true } type && type.GetConstructor([typeof(string)]) != null:
                var text = Convert.ToString(value, CultureInfo.InvariantCulture)!;
                // Keeps the real value, while the output below may show the mask.
                recollection.Keep(place, text);
                // Numbers and Booleans keep their JSON type; enums, dates and values such as a
                // Guid become text.
                return SecretMask.IsSecret(NameOf(place)) ? SecretMask.Mask : value is IConvertible and not (Enum or DateTime) ? new JValue(value) : text;
            // Must precede IEnumerable, which maps also implement. Map entries get places of their
            // own, while the entries of a list share the place of the list.
            case IDictionary map:
                return new JObject(map.Keys.Cast<object>().Select(key => new JProperty($"{key}", Tree(map[key], $"{place}.{key}", depth + 1))));
            case IEnumerable list:
                return new JArray(list.Cast<object?>().Select(entry => Tree(entry, place, depth + 1)));
        }

        // The request and its answer stand on the page of the traffic.
        var properties = value.GetType().GetProperties(BindingFlags.Public | BindingFlags.Instance).Where(static property =>
            property.GetIndexParameters().Length == 0 && property.PropertyType != typeof(WebRequestBase) && property.PropertyType != typeof(IWebResponse));
        // The place starts again at the runtime type, so a property has the same place wherever
        // its object is nested. The properties are read lazily, hence not at all beyond the limit.
        return depth > Deepest
            ? $"{value}"
            : new JObject(properties.Select(property => new JProperty(property.Name, Tree(property.GetValue(value), $"{value.GetType().Name}.{property.Name}", depth + 1))));
    }
}
