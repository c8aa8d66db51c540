using System.Text.RegularExpressions;
using System.Xml;
using System.Xml.Linq;

namespace Bake;

/// <summary>
/// Converts a drawing into self-contained SVG: replaces "use" elements with copies, replaces classes with attributes, and includes the
/// gradients used.
/// </summary>
/// <remarks>
/// The attribute "data-with" of a "use" element replaces parts of the copy: "red=gold" uses "gold" for each element, class or gradient
/// named "red".
/// </remarks>
internal sealed partial class SvgFlattener(string file, string name, SvgDefinitions definitions)
{
    private const int MaxNestedUses = 40;
    private static readonly XNamespace Svg = "http://www.w3.org/2000/svg";
    private static readonly XNamespace XLink = "http://www.w3.org/1999/xlink";
    private static readonly Func<string, string> KeepUnchanged = static value => value;

    private readonly Dictionary<string, XElement> _usedDefinitions = new(StringComparer.Ordinal);
    private int _nestedUses;

    public XElement Flatten(XElement element)
    {
        var result = new XElement(Svg + "svg");
        if (element.Name.LocalName == "svg")
        {
            result.Add(element.Elements().Select(child => Copy(child, KeepUnchanged)));
        }
        else
        {
            result.Add(Copy(element, KeepUnchanged));
        }

        // Copying the elements has collected the definitions that they use.
        var definitions = _usedDefinitions.OrderBy(definition => definition.Key, StringComparer.Ordinal)
            .Select(definition => definition.Value);
        result.AddFirst(new XElement(Svg + "defs", definitions));
        return result;
    }

    /// <param name="replace">Returns the replacement of an element, class or gradient name.</param>
    private XElement? Copy(XElement element, Func<string, string> replace)
    {
        switch (element.Name.LocalName)
        {
            case "defs" or "style" or "title" or "desc" or "metadata":
                return null;
            case "text" or "image":
                throw CreateError(element, $"uses <{element.Name.LocalName}>, which looks different on each computer; convert it to paths");
            case "use":
                return CopyUse(element, replace);
        }

        var copy = new XElement(Svg + element.Name.LocalName);
        CopyAttributes(element, copy, replace);
        copy.Add(element.Elements().Select(child => Copy(child, replace)));
        return copy;
    }

    private XElement CopyUse(XElement use, Func<string, string> replace)
    {
        var requestedId = GetLink(use) ?? "";
        var id = replace(requestedId);
        var target = definitions.FindElement(id) ?? throw CreateError(use, $"uses '#{id}', which does not exist");
        _nestedUses++;
        if (_nestedUses > MaxNestedUses)
        {
            throw CreateError(use, $"uses '#{id}' inside itself");
        }

        var group = new XElement(Svg + "g");
        CopyAttributes(use, group, replace);
        var transform = group.Attribute("transform")?.Value;
        var x = use.Attribute("x")?.Value ?? "0";
        var y = use.Attribute("y")?.Value ?? "0";
        group.SetAttributeValue("transform", $"{transform} translate({x} {y})".Trim());

        // Replacements apply to the requested element, but not inside a replacement: it may itself be built from the element that it
        // replaces.
        var isReplaced = id != requestedId;
        var innerReplace = CreateReplacement(use, isReplaced ? KeepUnchanged : replace);
        group.Add(Copy(target, innerReplace));
        _nestedUses--;
        return group;
    }

    /// <summary>Returns the ID to which an element links, or null if it has no link.</summary>
    private static string? GetLink(XElement element) =>
        (element.Attribute("href") ?? element.Attribute(XLink + "href"))?.Value.TrimStart('#');

    /// <summary>Combines the replacements in the attribute "data-with" of an element with those of the surrounding elements.</summary>
    private Func<string, string> CreateReplacement(XElement use, Func<string, string> outerReplace)
    {
        if (use.Attribute("data-with")?.Value is not { } text)
        {
            return outerReplace;
        }

        var pairs = text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(pair => pair.Split('=')).ToArray();
        if (pairs.Any(pair => pair.Length != 2))
        {
            throw CreateError(use, $"has the invalid data-with '{text}'; write pairs such as red=gold");
        }

        var replacements = pairs.ToDictionary(pair => pair[0], pair => pair[1], StringComparer.Ordinal);
        return value => outerReplace(replacements.GetValueOrDefault(value, value));
    }

    private void CopyAttributes(XElement from, XElement to, Func<string, string> replace)
    {
        var classNames = (from.Attribute("class")?.Value ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries);
        foreach (var className in classNames.Select(replace))
        {
            var attributes = definitions.FindClass(className)
                ?? throw CreateError(from, $"has the class '{className}', which does not exist");
            foreach (var (name, value) in attributes)
            {
                to.SetAttributeValue(name, Resolve(from, value, KeepUnchanged));
            }
        }

        foreach (var attribute in from.Attributes().Where(IsCopied))
        {
            to.SetAttributeValue(attribute.Name.LocalName, Resolve(from, attribute.Value, replace));
        }
    }

    /// <summary>Returns whether an attribute is copied as it is. Others are namespaces or are handled separately.</summary>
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
    /// Applies replacements to an attribute value. If the value references a gradient, clip path or mask, its definition is added to the
    /// drawing.
    /// </summary>
    private string Resolve(XElement element, string value, Func<string, string> replace)
    {
        var reference = ReferencePattern().Match(value);
        if (!reference.Success)
        {
            return replace(value);
        }

        var id = replace(reference.Groups["id"].Value);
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
        var copy = Copy(definition, KeepUnchanged)!;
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
