using System.Text.RegularExpressions;
using System.Xml;
using System.Xml.Linq;

namespace Bake;

/// <summary>
/// The elements (by ID) and classes (as lists of attributes) that drawings can use. A file can add its own definitions or override shared
/// ones: if a shared element uses "fruit", it shows the "fruit" of the file that uses the element.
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

    /// <summary>Creates a copy of these definitions that also contains those of another file.</summary>
    public SharedParts With(XElement root, string file)
    {
        var parts = new SharedParts(this);
        parts.Add(root, file);
        return parts;
    }

    public XElement? Element(string id) => _elements.GetValueOrDefault(id) ?? _outer?.Element(id);

    /// <summary>
    /// Returns the attributes of a class, or null if it does not exist. The file's own attributes come last and override shared ones.
    /// </summary>
    public (string Name, string Value)[]? Class(string name)
    {
        var shared = _outer?.Class(name);
        return _classes.TryGetValue(name, out var own) ? [.. shared ?? [], .. own] : shared;
    }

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
                var attributes = Split(rule.Groups["body"].Value, ';').Select(p => Split(p, ':')).Select(p => (p[0], p[^1])).ToArray();
                foreach (var name in Split(rule.Groups["names"].Value, ','))
                {
                    _classes[name.TrimStart('.')] = [.. _classes.GetValueOrDefault(name.TrimStart('.')) ?? [], .. attributes];
                }
            }
        }
    }

    private static string[] Split(string text, char separator) =>
        text.Split(separator, StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);

    [GeneratedRegex(@"(?<names>\.[^{}]*)\{(?<body>[^}]*)\}")]
    private static partial Regex Rule();
}
