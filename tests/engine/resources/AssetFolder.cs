using System.Text;
using Bake;

namespace Nexo.Tests;

/// <summary>A temporary folder with the assets of one test and the resources that are baked from them.</summary>
internal sealed class AssetFolder : IDisposable
{
    private readonly string _root = Directory.CreateTempSubdirectory("assets-").FullName;

    public string SourceFolder => Path.Combine(_root, "source");

    public string BakedFolder => Path.Combine(_root, "baked");

    /// <summary>Writes an asset file.</summary>
    /// <param name="path">The path of the file, relative to the source folder.</param>
    /// <param name="content">The content of the file. For an SVG file, only what the <c>svg</c> element contains.</param>
    /// <param name="attributes">The attributes of the <c>svg</c> element. Other files ignore them.</param>
    public AssetFolder AddFile(string path, string content, string attributes = "viewBox=\"0 0 20 10\"")
    {
        var isSvg = path.EndsWith(".svg", StringComparison.Ordinal);
        var fileContent = isSvg ? $"<svg xmlns='http://www.w3.org/2000/svg' {attributes}>{content}</svg>" : content;

        var file = Path.Combine(SourceFolder, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, fileContent);
        return this;
    }

    /// <summary>Bakes the assets, and makes the engine load its resources from the result.</summary>
    public AssetFolder Bake()
    {
        ResourceBaker.Bake(SourceFolder, BakedFolder);
        Resources.Folder = BakedFolder;
        return this;
    }

    /// <summary>Returns the paths and contents of all baked files as a single string.</summary>
    public string GetBakedContent()
    {
        var content = new StringBuilder();
        foreach (var file in Directory.GetFiles(BakedFolder, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            content.AppendLine(Path.GetRelativePath(BakedFolder, file)).AppendLine(Convert.ToHexString(File.ReadAllBytes(file)));
        }

        return content.ToString();
    }

    public void Dispose() => Directory.Delete(_root, recursive: true);
}
