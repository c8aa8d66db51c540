using System.Text.RegularExpressions;
using System.Xml;
using System.Xml.Linq;

namespace Bake;

/// <summary>
/// Converts a drawing into self-contained SVG: replaces "use" elements with copies, replaces classes with attributes, and includes the
/// gradients used.
/// </summary>
/// <remarks>
/// The attribute "data-with" of a "use" element replaces parts of the copy: "red=gold" uses "gold" for each element, class, gradient or
/// colour named "red".
/// </remarks>
internal sealed partial class SvgFlattener(string file, string name, SvgDefinitions definitions)
{
    private const int MaxNestedUseCount = 40;
    private static readonly XNamespace Svg = "http://www.w3.org/2000/svg";
    private static readonly XNamespace XLink = "http://www.w3.org/1999/xlink";
    private static readonly Func<string, string> KeepName = static value => value;

    private readonly Dictionary<string, XElement> _usedDefinitions = new(StringComparer.Ordinal);
    private int _nestedUseCount;

    public XElement Flatten(XElement element)
    {
        var result = new XElement(Svg + "svg");
        if (element.Name.LocalName == "svg")
        {
            result.Add(element.Elements().Select(child => Copy(child, KeepName)));
        }
        else
        {
            result.Add(Copy(element, KeepName));
        }

        // Copying the elements has collected the definitions that they use.
        var definitions = _usedDefinitions.OrderBy(definition => definition.Key, StringComparer.Ordinal)
            .Select(definition => definition.Value);
        result.AddFirst(new XElement(Svg + "defs", definitions));
        return result;
    }

    /// <param name="replaceName">Returns the replacement for the name of an element, class, gradient or colour.</param>
    private XElement? Copy(XElement element, Func<string, string> replaceName)
    {
        switch (element.Name.LocalName)
        {
            case "defs" or "style" or "title" or "desc" or "metadata":
                return null;
            case "text" or "image":
                throw CreateError(element, $"uses <{element.Name.LocalName}>, which looks different on each computer; convert it to paths");
            case "use":
                return CopyUse(element, replaceName);
        }

        var copy = new XElement(Svg + element.Name.LocalName);
        CopyAttributes(element, copy, replaceName);
        copy.Add(element.Elements().Select(child => Copy(child, replaceName)));
        return copy;
    }

    private XElement CopyUse(XElement use, Func<string, string> replaceName)
    {
        var requestedId = GetLink(use) ?? "";
        var id = replaceName(requestedId);
        var target = definitions.FindElement(id) ?? throw CreateError(use, $"uses '#{id}', which does not exist");
        _nestedUseCount++;
        if (_nestedUseCount > MaxNestedUseCount)
        {
            throw CreateError(use, $"uses '#{id}' inside itself");
        }

        var group = new XElement(Svg + "g");
        CopyAttributes(use, group, replaceName);
        var transform = group.Attribute("transform")?.Value;
        var x = use.Attribute("x")?.Value ?? "0";
        var y = use.Attribute("y")?.Value ?? "0";
        group.SetAttributeValue("transform", $"{transform} translate({x} {y})".Trim());

        // Replacements apply to the requested element, but not inside a replacement: it may itself be built from the element that it
        // replaces.
        var isReplaced = id != requestedId;
        var replaceInnerName = CreateReplacement(use, isReplaced ? KeepName : replaceName);
        group.Add(Copy(target, replaceInnerName));
        _nestedUseCount--;
        return group;
    }

    /// <summary>Returns the ID to which an element links, or null if it has no link.</summary>
    private static string? GetLink(XElement element) =>
        (element.Attribute("href") ?? element.Attribute(XLink + "href"))?.Value.TrimStart('#');

    /// <summary>
    /// Returns a function that replaces names and colours in a copied element. The replacements, such as "red=gold", are those in the
    /// element's attribute "data-with" and those of the surrounding element.
    /// </summary>
    private Func<string, string> CreateReplacement(XElement use, Func<string, string> replaceOuterName)
    {
        if (use.Attribute("data-with")?.Value is not { } text)
        {
            return replaceOuterName;
        }

        var pairs = text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(pair => pair.Split('=')).ToArray();
        if (pairs.Any(pair => pair.Length != 2))
        {
            throw CreateError(use, $"has the invalid data-with '{text}'; write pairs such as red=gold");
        }

        var replacements = pairs.ToDictionary(pair => pair[0], pair => pair[1], StringComparer.Ordinal);
        return value => replaceOuterName(replacements.GetValueOrDefault(value, value));
    }

    private void CopyAttributes(XElement from, XElement to, Func<string, string> replaceName)
    {
        var classNames = (from.Attribute("class")?.Value ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries);
        foreach (var className in classNames.Select(replaceName))
        {
            var attributes = definitions.FindClass(className)
                ?? throw CreateError(from, $"has the class '{className}', which does not exist");

            // A replacement such as "red=gold" selects another class. It does not change the colour red in the attributes of a class.
            foreach (var (name, value) in attributes)
            {
                to.SetAttributeValue(name, ResolveValue(from, value, KeepName));
            }
        }

        foreach (var attribute in from.Attributes().Where(IsCopied))
        {
            to.SetAttributeValue(attribute.Name.LocalName, ResolveValue(from, attribute.Value, replaceName));
        }
    }

    /// <summary>
    /// Returns whether an attribute is copied to the drawing. Namespaces are omitted, and attributes such as "class" and "href" are handled
    /// separately.
    /// </summary>
    private static bool IsCopied(XAttribute attribute)
    {
        var name = attribute.Name.LocalName;
        if (attribute.IsNamespaceDeclaration || attribute.Name.Namespace != XNamespace.None)
        {
            return false;
        }

        var isPositionOfUse = attribute.Parent!.Name.LocalName == "use" && name is "x" or "y";
        return !isPositionOfUse && name is not ("class" or "id" or "href") && !name.StartsWith("data-", StringComparison.Ordinal);
    }

    /// <summary>
    /// Returns an attribute value after replacing its colour or the ID to which it refers. If the value refers to a gradient, clip path or
    /// mask, adds its definition to the drawing.
    /// </summary>
    private string ResolveValue(XElement element, string value, Func<string, string> replaceName)
    {
        var reference = ReferencePattern().Match(value);
        if (!reference.Success)
        {
            return replaceName(value);
        }

        var id = replaceName(reference.Groups["id"].Value);
        AddDefinition(element, id);
        return $"url(#{id})";
    }

    private void AddDefinition(XElement element, string id)
    {
        if (_usedDefinitions.ContainsKey(id))
        {
            return;
        }

        var definition = definitions.FindElement(id) ?? throw CreateError(element, $"is painted with '#{id}', which does not exist");

        // Add the definition before copying it, so that a definition that refers to itself does not cause infinite recursion.
        _usedDefinitions[id] = definition;
        var copy = Copy(definition, KeepName)!;
        copy.SetAttributeValue("id", id);
        _usedDefinitions[id] = copy;
        if (GetLink(definition) is { } baseId)
        {
            AddDefinition(element, baseId);
            copy.SetAttributeValue(XLink + "href", "#" + baseId);
        }
    }

    private AssetException CreateError(XElement element, string problem)
    {
        var line = Math.Max(1, ((IXmlLineInfo)element).LineNumber);
        return new AssetException(file, $"'{name}' {problem}", line);
    }

    [GeneratedRegex(@"^url\(#(?<id>[^)]+)\)$")]
    private static partial Regex ReferencePattern();
}
