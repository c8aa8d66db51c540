/*
 * Turns one SVG file into self-contained pictures. Read loads the root, layers the file's own
 * definitions over the shared ones, and calls Make once for the root or once for each marked
 * child. Make validates the settings first, then flattens the element and stamps the resolved size
 * on the result.
 */
using System.Globalization;
using System.Numerics;
using System.Xml;
using System.Xml.Linq;

namespace Bake;

/// <summary>
/// Reads an SVG file as a single sprite, or as several sprites if elements have the attribute "data-picture", which contains the sprite's
/// name.
/// </summary>
internal static class PictureFile
{
    public static IReadOnlyList<Picture> Read(string file, string name, SharedParts shared)
    {
        if (new FileInfo(file).Length == 0)
        {
            throw new AssetException(file, "is empty");
        }

        var root = SharedParts.Load(file);
        var parts = shared.With(root, file);
        // Elements() looks only at direct children of the root, so a marker nested deeper does not
        // start a picture.
        var sheet = root.Elements().Where(e => e.Attribute("data-picture") != null).ToArray();
        if (sheet.Length == 0)
        {
            return [Make(file, name, root, root, parts)];
        }

        // "crops/wheat" gives "crops/"; a name without a slash gives index -1, hence an empty
        // folder.
        var folder = name[..(name.LastIndexOf('/') + 1)];
        return Array.ConvertAll(sheet, e => Make(file, folder + e.Attribute("data-picture")!.Value, root, e, parts));
    }

    private static Picture Make(string file, string name, XElement root, XElement element, SharedParts parts)
    {
        var line = Math.Max(1, ((IXmlLineInfo)element).LineNumber);
        // The element's own attribute wins over the root's, so a sheet can state a common viewBox
        // once.
        string? Setting(string key) => (element.Attribute(key) ?? root.Attribute(key))?.Value;
        float[] Numbers(string key, int count)
        {
            // Unreadable text becomes NaN, so the check below rejects it together with infinities
            // and wrong counts.
            var numbers = Setting(key)!.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries)
                .Select(n => float.TryParse(n, NumberStyles.Float, CultureInfo.InvariantCulture, out var value) ? value : float.NaN).ToArray();
            return numbers.Length == count && numbers.All(float.IsFinite)
                ? numbers
                : throw new AssetException(file, $"'{name}': {key} wants {count} numbers, not '{Setting(key)}'", line);
        }

        if (Setting("viewBox") == null)
        {
            throw new AssetException(file, $"'{name}' has no viewBox", line);
        }

        var box = Numbers("viewBox", 4);
        // Only width and height must be positive; the corner may be negative.
        if (box[2] <= 0 || box[3] <= 0)
        {
            throw new AssetException(file, $"'{name}' has an empty viewBox", line);
        }

        var pivot = Setting("data-pivot") switch
        {
            null => new Vector2(0.5f, 0.5f),
            "origin" => (Vector2?)null,
            _ => new Vector2(Numbers("data-pivot", 2)),
        };
        var border = Setting("data-border") == null ? Vector4.Zero : new Vector4(Numbers("data-border", 4));
        var svg = new Flattening(file, name, parts).Flatten(element);
        // The viewBox may come from the root, so it is written onto the flattened element;
        // "0,0,64,32" becomes "0 0 64 32".
        svg.SetAttributeValue("viewBox", string.Join(' ', box.Select(n => n.ToString(CultureInfo.InvariantCulture))));
        svg.SetAttributeValue("width", box[2].ToString(CultureInfo.InvariantCulture));
        svg.SetAttributeValue("height", box[3].ToString(CultureInfo.InvariantCulture));
        return new Picture(name, file, svg.ToString(SaveOptions.DisableFormatting), pivot, border, new Vector2(box[0], box[1]), new Vector2(box[2], box[3]));
    }
}
