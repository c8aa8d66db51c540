/*
 * Rewrites one drawing so that it no longer depends on shared elements or style classes. Flatten
 * walks the tree with Copy, which hands "use" elements to Used and attributes to CopyAttributes;
 * names are looked up in "parts". Resolve spots references such as "url(#sky)" and lets Define
 * collect their definitions in _definitions, which Flatten writes out last. A function called
 * "exchange" travels down the recursion and carries the replacements that apply at that point.
 * _definitions is not cleared, so a second drawing flattened by the same instance would also
 * receive the first one's definitions.
 */
using System.Globalization;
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
internal sealed partial class Flattening(string file, string name, SharedParts parts)
{
    private static readonly XNamespace Svg = "http://www.w3.org/2000/svg";
    private static readonly XNamespace Link = "http://www.w3.org/1999/xlink";
    private static readonly Func<string, string> Unchanged = static value => value;

    private readonly Dictionary<string, XElement> _definitions = new(StringComparer.Ordinal);
    /// <summary>
    /// The number of "use" elements currently nested in each other, which Used limits to stop
    /// endless recursion.
    /// </summary>
    private int _depth;

    public XElement Flatten(XElement element)
    {
        var result = new XElement(Svg + "svg");
        if (element.Name.LocalName == "svg")
        {
            result.Add(element.Elements().Select(e => Copy(e, Unchanged)));
        }
        else
        {
            result.Add(Copy(element, Unchanged));
        }

        // The definitions are known only after the copying above, although they go first in the
        // result. Sorting them makes the output independent of the order in which they were found.
        result.AddFirst(new XElement(Svg + "defs", _definitions.OrderBy(d => d.Key, StringComparer.Ordinal).Select(d => d.Value)));
        return result;
    }

    private XElement? Copy(XElement element, Func<string, string> exchange)
    {
        switch (element.Name.LocalName)
        {
            case "defs" or "style" or "title" or "desc" or "metadata":
                // These elements draw nothing themselves. Definitions and classes are fetched by
                // name when something uses them, and adding null to an element has no effect.
                return null;
            case "text" or "image":
                throw Fault(element, $"uses <{element.Name.LocalName}>, which would look different on each machine; draw paths");
            case "use":
                return Used(element, exchange);
        }

        var copy = new XElement(Svg + element.Name.LocalName);
        CopyAttributes(element, copy, exchange);
        copy.Add(element.Elements().Select(e => Copy(e, exchange)));
        return copy;
    }

    private XElement Used(XElement use, Func<string, string> exchange)
    {
        var asked = (use.Attribute("href") ?? use.Attribute(Link + "href"))?.Value.TrimStart('#') ?? "";
        var id = exchange(asked);
        var target = parts.Element(id) ?? throw Fault(use, $"uses '#{id}', which is nowhere");
        // An element that uses itself, directly or through others, would recurse forever. Up to 40
        // nested levels are accepted.
        if (++_depth > 40)
        {
            throw Fault(use, $"uses '#{id}' inside itself");
        }

        var group = new XElement(Svg + "g");
        CopyAttributes(use, group, exchange);
        // The offset goes after the element's own transform, so it is applied in the scaled or
        // rotated coordinates: "scale(2)" with x="10" gives "scale(2) translate(10 0)", a shift of
        // 20 units outside.
        var move = $"{group.Attribute("transform")?.Value} translate({use.Attribute("x")?.Value ?? "0"} {use.Attribute("y")?.Value ?? "0"})";
        group.SetAttributeValue("transform", move.Trim());
        // Replacements apply to the requested element, but not inside a replacement: it may itself be built from the element that it
        // replaces.
        group.Add(Copy(target, Exchanged(use, id == asked ? exchange : Unchanged)));
        _depth--;
        return group;
    }

    private Func<string, string> Exchanged(XElement use, Func<string, string> outer)
    {
        if (use.Attribute("data-with")?.Value is not { } text)
        {
            return outer;
        }

        var pairs = text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(p => p.Split('=')).ToArray();
        if (pairs.Any(p => p.Length != 2))
        {
            throw Fault(use, $"data-with wants pairs such as red=gold, not '{text}'");
        }

        var changes = pairs.ToDictionary(p => p[0], p => p[1], StringComparer.Ordinal);
        // The inner replacement comes first and its result passes through the outer one. With
        // red=gold here and gold=blue outside, "red" becomes "blue".
        return value => outer(changes.GetValueOrDefault(value, value));
    }

    private void CopyAttributes(XElement from, XElement to, Func<string, string> exchange)
    {
        // Classes are applied before the element's own attributes, so an attribute overrides a
        // class, and a later class overrides an earlier one.
        foreach (var className in (from.Attribute("class")?.Value ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            var rules = parts.Class(exchange(className)) ?? throw Fault(from, $"has the class '{exchange(className)}', which is nowhere");
            foreach (var (key, value) in rules)
            {
                // Replacements can exchange the class as a whole, but not the values inside its
                // rules.
                to.SetAttributeValue(key, Resolve(from, value, Unchanged));
            }
        }

        foreach (var attribute in from.Attributes())
        {
            var key = attribute.Name.LocalName;
            // IDs are dropped because an element may be copied several times. Used and Define
            // handle "href", and Used has already turned x and y into a translation.
            var skipped = attribute.IsNamespaceDeclaration || attribute.Name.Namespace != XNamespace.None || key is "class" or "id" or "href"
                || key.StartsWith("data-", StringComparison.Ordinal) || (from.Name.LocalName == "use" && key is "x" or "y");
            if (!skipped)
            {
                to.SetAttributeValue(key, Resolve(from, attribute.Value, exchange));
            }
        }
    }

    /// <summary>
    /// Applies replacements to an attribute value. If the value references a gradient, clip path or mask, its definition is added to the
    /// drawing.
    /// </summary>
    private string Resolve(XElement element, string value, Func<string, string> exchange)
    {
        if (Reference().Match(value) is not { Success: true } match)
        {
            // A plain value is replaced only if it equals a name as a whole: with red=gold,
            // fill="red" becomes fill="gold".
            return exchange(value);
        }

        var id = exchange(match.Groups["id"].Value);
        Define(element, id);
        return $"url(#{id})";
    }

    private void Define(XElement element, string id)
    {
        if (_definitions.ContainsKey(id))
        {
            return;
        }

        var definition = parts.Element(id) ?? throw Fault(element, $"is painted with '#{id}', which is nowhere");
        // Registering the ID before copying ends the recursion if the definition refers to itself,
        // because the nested call finds the key and returns.
        _definitions[id] = definition;
        // One copy per ID serves the whole drawing, so replacements that apply to only one use
        // must not alter it.
        var copy = Copy(definition, Unchanged)!;
        copy.SetAttributeValue("id", id);
        _definitions[id] = copy;
        // A gradient can inherit from another one through its "href". CopyAttributes drops that
        // link, so it is set again here, and the other gradient is included as well.
        if ((definition.Attribute("href") ?? definition.Attribute(Link + "href"))?.Value.TrimStart('#') is { } pattern)
        {
            Define(element, pattern);
            copy.SetAttributeValue(Link + "href", "#" + pattern);
        }
    }

    private AssetException Fault(XElement element, string fault) =>
        new(file, string.Create(CultureInfo.InvariantCulture, $"'{name}' {fault}"), Math.Max(1, ((IXmlLineInfo)element).LineNumber));

    [GeneratedRegex(@"^url\(#(?<id>[^)]+)\)$")]
    private static partial Regex Reference();
}
