using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.QuenzaPallix;

/// <summary>The values that an experiment variant contains, such as the price of an offer. A value of the wrong type is ignored.</summary>
/// <remarks>The publisher sends each value as text.</remarks>
[JsonConverter(typeof(StringValuesConverter))]
public class PallixAssignmentsVariables
{
    public string? id;
    public string? bundle_id;
    public string? name;
    public string? description;
    public int price;
    public float savings;

    /// <summary>If the variant contains a shop offer, how long the offer lasts, in seconds.</summary>
    public uint duration;
    public string? items;
    public string? image_link;
    public string? icon_image_link;
    public string? background_layer_image_link;
    public string? currency;
    public string? offer_type;
    public bool is_one_time;
    public string? data;
    public string? pricePayload;

    private static readonly Logger Logger = Logger.Factory.Create<PallixAssignmentsVariables>();

    public static PallixAssignmentsVariables Read(IReadOnlyDictionary<string, string> textsByFieldName)
    {
        var variables = new PallixAssignmentsVariables();
        foreach (var field in typeof(PallixAssignmentsVariables).GetFields())
        {
            if (!textsByFieldName.TryGetValue(field.Name, out var text))
            {
                continue;
            }

            try
            {
                field.SetValue(variables, Convert.ChangeType(text, field.FieldType, CultureInfo.InvariantCulture));
            }
            catch (Exception e) when (e is FormatException or OverflowException or InvalidCastException)
            {
                Logger.Error($"'{field.Name}' cannot be convert to '{field.FieldType.Name}'", e);
            }
        }

        return variables;
    }

    private sealed class StringValuesConverter : JsonConverter<PallixAssignmentsVariables>
    {
        public override bool CanWrite => false;

        public override void WriteJson(JsonWriter writer, PallixAssignmentsVariables? value, JsonSerializer serializer) =>
            throw new NotSupportedException();

        public override PallixAssignmentsVariables? ReadJson(
            JsonReader reader, Type objectType, PallixAssignmentsVariables? existingValue, bool hasExistingValue, JsonSerializer serializer)
        {
            var values = serializer.Deserialize<Dictionary<string, JToken>>(reader);
            if (values == null)
            {
                return null;
            }

            var textsByFieldName = values
                .Where(static value => value.Value.Type != JTokenType.Null)
                .ToDictionary(static value => value.Key, static value => ToText(value.Value));
            return Read(textsByFieldName);
        }

        private static string ToText(JToken value) =>
            value is JValue simpleValue ? simpleValue.ToString(CultureInfo.InvariantCulture) : value.ToString(Formatting.None);
    }
}
