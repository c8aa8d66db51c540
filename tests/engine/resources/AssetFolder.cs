using System.Text;
using Bake;

namespace Nexo.Tests;

/// <summary>Assets made for one test, and the resource folder that is baked from them.</summary>
internal sealed class AssetFolder : IDisposable
{
    private readonly string _root = Directory.CreateTempSubdirectory("assets-").FullName;

    public string Source => Path.Combine(_root, "source");

    public string Target => Path.Combine(_root, "baked");

    /// <summary>Writes a file; art is given as what stands between the tags of the SVG.</summary>
    public AssetFolder With(string path, string content, string attributes = "viewBox=\"0 0 20 10\"")
    {
        var file = Path.Combine(Source, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, path.EndsWith(".svg", StringComparison.Ordinal) ? $"<svg xmlns='http://www.w3.org/2000/svg' {attributes}>{content}</svg>" : content);
        return this;
    }

    public AssetFolder Bake()
    {
        ResourceBaker.Bake(Source, Target);
        Resources.Folder = Target;
        return this;
    }

    /// <summary>Every baked file with its content, as one text.</summary>
    public string Content()
    {
        var all = new StringBuilder();
        foreach (var file in Directory.GetFiles(Target, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            all.AppendLine(Path.GetRelativePath(Target, file)).AppendLine(Convert.ToHexString(File.ReadAllBytes(file)));
        }

        return all.ToString();
    }

    public void Dispose() => Directory.Delete(_root, true);
}
