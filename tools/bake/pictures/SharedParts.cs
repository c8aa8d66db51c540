using System.Text.RegularExpressions;
using System.Xml;
using System.Xml.Linq;

namespace Bake;

/// <summary>
/// What pictures are drawn from: elements by id, and classes as lists of attributes. A file may add its own to the shared ones.
/// </summary>
internal sealed partial class SharedParts
{
    private readonly Dictionary<string, XElement> _elements = new(StringComparer.Ordinal);
    private readonly Dictionary<string, (string Name, string Value)[]> _classes = new(StringComparer.Ordinal);
    private readonly SharedParts? _outer;

    private SharedParts(SharedParts? outer) => _outer = outer;

    public static SharedParts Read(IEnumerable<string> files)
    {
        var parts = new SharedParts(null);
        foreach (var file in files)
        {
            parts.Add(Load(file), file);
        }

        return parts;
    }

    public static XElement Load(string file)
    {
        try
        {
            return XDocument.Load(file, LoadOptions.SetLineInfo).Root!;
        }
        catch (XmlException e)
        {
            throw new AssetException(file, $"is broken: {e.Message}", Math.Max(1, e.LineNumber));
        }
    }

    /// <summary>These parts and those of one more file.</summary>
    public SharedParts With(XElement root, string file)
    {
        var parts = new SharedParts(this);
        parts.Add(root, file);
        return parts;
    }

    public XElement? Element(string id) => _elements.GetValueOrDefault(id) ?? _outer?.Element(id);

    public (string Name, string Value)[]? Class(string name) => _classes.GetValueOrDefault(name) ?? _outer?.Class(name);

    private void Add(XElement root, string file)
    {
        foreach (var element in root.DescendantsAndSelf().Where(e => e.Attribute("id") != null))
        {
            if (!_elements.TryAdd(element.Attribute("id")!.Value, element))
            {
                throw new AssetException(file, $"the id '{element.Attribute("id")!.Value}' is used twice", ((IXmlLineInfo)element).LineNumber);
            }
        }

        foreach (var style in root.Descendants().Where(e => e.Name.LocalName == "style"))
        {
            foreach (Match rule in Rule().Matches(style.Value))
            {
                var pairs = rule.Groups["body"].Value.Split(';', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
                _classes[rule.Groups["name"].Value] = Array.ConvertAll(pairs, p => (p.Split(':')[0].Trim(), p[(p.IndexOf(':', StringComparison.Ordinal) + 1)..].Trim()));
            }
        }
    }

    [GeneratedRegex(@"\.(?<name>[\w-]+)\s*\{(?<body>[^}]*)\}")]
    private static partial Regex Rule();
}
