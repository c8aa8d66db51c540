using System.Globalization;
using System.Numerics;
using System.Xml;
using System.Xml.Linq;

namespace Bake;

/// <summary>Reads the sprites in an SVG file.</summary>
/// <remarks>
/// Each element directly below the root that has the attribute "data-picture" is a sprite with that name. If there are no such elements,
/// the whole file is a single sprite.
/// </remarks>
internal static class SpriteFile
{
    public static IReadOnlyList<SpriteDrawing> Read(string file, string name, SvgDefinitions sharedDefinitions)
    {
        if (new FileInfo(file).Length == 0)
        {
            throw new AssetException(file, "is empty");
        }

        var root = SvgDefinitions.Load(file);
        var definitions = sharedDefinitions.WithFile(root, file);
        var spriteElements = root.Elements().Where(element => element.Attribute("data-picture") != null).ToArray();
        if (spriteElements.Length == 0)
        {
            return [CreateSprite(file, name, root, root, definitions)];
        }

        var folder = name[..(name.LastIndexOf('/') + 1)];
        return Array.ConvertAll(spriteElements, element =>
            CreateSprite(file, folder + element.Attribute("data-picture")!.Value, root, element, definitions));
    }

    private static SpriteDrawing CreateSprite(string file, string name, XElement root, XElement element, SvgDefinitions definitions)
    {
        var attributes = new SpriteAttributes(file, name, root, element);
        if (attributes.Find("viewBox") == null)
        {
            throw attributes.CreateError("has no viewBox");
        }

        var viewBox = attributes.ReadNumbers("viewBox", count: 4);
        var corner = new Vector2(viewBox[0], viewBox[1]);
        var size = new Vector2(viewBox[2], viewBox[3]);
        if (size.X <= 0 || size.Y <= 0)
        {
            throw attributes.CreateError("has an empty viewBox");
        }

        // Null means that the origin of the drawing serves as the pivot.
        Vector2? pivot = attributes.Find("data-pivot") switch
        {
            null => new Vector2(0.5f, 0.5f),
            "origin" => null,
            _ => new Vector2(attributes.ReadNumbers("data-pivot", count: 2)),
        };
        var border = attributes.Find("data-border") == null
            ? Vector4.Zero
            : new Vector4(attributes.ReadNumbers("data-border", count: 4));

        var svg = new SvgFlattener(file, name, definitions).Flatten(element);
        svg.SetAttributeValue("viewBox", string.Join(' ', viewBox.Select(static number => number.ToString(CultureInfo.InvariantCulture))));
        svg.SetAttributeValue("width", size.X.ToString(CultureInfo.InvariantCulture));
        svg.SetAttributeValue("height", size.Y.ToString(CultureInfo.InvariantCulture));
        return new SpriteDrawing(name, file, svg.ToString(SaveOptions.DisableFormatting), pivot, border, corner, size);
    }

    /// <summary>
    /// Reads the attributes of a sprite. If the sprite's own element does not have an attribute, the value of the file's root element is
    /// used.
    /// </summary>
    private sealed class SpriteAttributes(string file, string name, XElement root, XElement element)
    {
        public string? Find(string key) => (element.Attribute(key) ?? root.Attribute(key))?.Value;

        public float[] ReadNumbers(string key, int count)
        {
            var text = Find(key)!;
            var numbers = text.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries).Select(ParseNumber).ToArray();
            if (numbers.Length != count || !numbers.All(float.IsFinite))
            {
                throw new AssetException(file, $"'{name}': {key} needs {count} numbers, not '{text}'", GetLine());
            }

            return numbers;
        }

        public AssetException CreateError(string problem) => new(file, $"'{name}' {problem}", GetLine());

        private int GetLine() => Math.Max(1, ((IXmlLineInfo)element).LineNumber);

        private static float ParseNumber(string text) =>
            float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : float.NaN;
    }
}
