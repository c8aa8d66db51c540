using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance;

public partial class PallixUKAADCConfig
{
    /// <summary>The ranges that the age gate offers, as [[0,12],[13,15],[16,17],[18,null]].</summary>
    public class AgeRanges : IJsonSerializable<AgeRanges>
    {
        private readonly Logger _logger = Logger.Factory.Create<AgeRanges>();

        public List<AgeRange> Values { get; } = [];

        /// <summary>Who is younger is too young; 0 until it is set.</summary>
        public int MinAge { get; private set; }

        public void SetMinAge(int minAge) => MinAge = minAge;

        public bool IsSubject(int age) => age < MinAge;

        /// <summary>Always null: the ranges are never written back.</summary>
        public string? ToJson() => null;

        /// <summary>Takes the ranges that come before the first damaged one. Null when there is a damaged one.</summary>
        public AgeRanges? FromJson(string? value)
        {
            try
            {
                return JArray.Parse(value ?? "").All(TryAdd) ? this : null;
            }
            catch (JsonException e)
            {
                _logger.Error("Json deserialization failed with an exception.", e);
                return null;
            }
        }

        /// <summary>The offered range of that text, if there is one.</summary>
        public AgeRange? MatchFromString(string? text)
        {
            if (AgeRange.FromString(text) is { } range)
            {
                return Values.Find(range.Equals);
            }

            _logger.Error("Invalid Age Range format: " + text);
            return null;
        }

        public string[] ToOptions() => [.. Values.Select(static range => range.ToString())];

        public override string ToString() => $"[{string.Join(", ", ToOptions())}]";

        /// <summary>What is no range at all is left out; false for a damaged one.</summary>
        private bool TryAdd(JToken item)
        {
            if (item is not JArray range)
            {
                _logger.Error("Json deserialization failed with an exception on item because sub elements of root is not array: " + item.ToString(Formatting.None));
                return true;
            }

            try
            {
                Values.Add(new AgeRange((int)range[0], (int?)range[1]));
                return true;
            }
            catch (Exception e) when (e is FormatException or ArgumentException or OverflowException or InvalidCastException)
            {
                _logger.Error("Json deserialization failed with an exception on item: " + item.ToString(Formatting.None), e);
                return false;
            }
        }
    }
}
