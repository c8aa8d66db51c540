using System.Text.RegularExpressions;
using System.Xml;
using System.Xml.Linq;

namespace Bake;

/// <summary>
/// Finds the SVG elements and CSS classes that drawings refer to. Each file can replace definitions that all files share.
/// </summary>
/// <remarks>
/// The replacement also applies inside shared elements: if a shared tree refers to "fruit", each file can define its own fruit.
/// </remarks>
internal sealed partial class SvgDefinitions
{
    private readonly Dictionary<string, XElement> _elements = new(StringComparer.Ordinal);
    private readonly Dictionary<string, (string Name, string Value)[]> _classes = new(StringComparer.Ordinal);
    private readonly SvgDefinitions? _sharedDefinitions;

    private SvgDefinitions(SvgDefinitions? sharedDefinitions) => _sharedDefinitions = sharedDefinitions;

    public static SvgDefinitions Read(IEnumerable<string> files)
    {
        var definitions = new SvgDefinitions(null);
        foreach (var file in files)
        {
            definitions.AddDefinitions(Load(file), file);
        }

        return definitions;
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
    public SvgDefinitions WithFile(XElement root, string file)
    {
        var definitions = new SvgDefinitions(this);
        definitions.AddDefinitions(root, file);
        return definitions;
    }

    public XElement? FindElement(string id) => _elements.GetValueOrDefault(id) ?? _sharedDefinitions?.FindElement(id);

    /// <summary>Returns the attributes that a CSS class sets, or null if the class does not exist.</summary>
    /// <remarks>If an attribute occurs twice, the last value applies, so that a file can override shared classes.</remarks>
    public (string Name, string Value)[]? FindClass(string name)
    {
        var sharedAttributes = _sharedDefinitions?.FindClass(name);
        return _classes.TryGetValue(name, out var ownAttributes) ? [.. sharedAttributes ?? [], .. ownAttributes] : sharedAttributes;
    }

    private void AddDefinitions(XElement root, string file)
    {
        foreach (var element in root.DescendantsAndSelf())
        {
            var id = element.Attribute("id")?.Value;
            if (id != null && !_elements.TryAdd(id, element))
            {
                throw new AssetException(file, $"the id '{id}' is used twice", ((IXmlLineInfo)element).LineNumber);
            }
        }

        var styles = root.Descendants().Where(static element => element.Name.LocalName == "style");
        foreach (var rule in styles.SelectMany(static style => ClassRulePattern().Matches(style.Value)))
        {
            AddClassRule(rule.Groups["names"].Value, rule.Groups["body"].Value);
        }
    }

    /// <summary>Adds a CSS rule, such as ".ripe, .red { fill: #f00; stroke: none }".</summary>
    /// <param name="body">The text between the braces.</param>
    private void AddClassRule(string selectors, string body)
    {
        var attributes = Split(body, ';').Select(static declaration => Split(declaration, ':'))
            .Select(static parts => (parts[0], parts[^1])).ToArray();
        foreach (var selector in Split(selectors, ','))
        {
            var className = selector.TrimStart('.');
            var earlierAttributes = _classes.GetValueOrDefault(className) ?? [];
            _classes[className] = [.. earlierAttributes, .. attributes];
        }
    }

    private static string[] Split(string text, char separator) =>
        text.Split(separator, StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);

    [GeneratedRegex(@"(?<names>\.[^{}]*)\{(?<body>[^}]*)\}")]
    private static partial Regex ClassRulePattern();
}
