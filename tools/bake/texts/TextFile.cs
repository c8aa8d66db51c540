namespace Bake;

/// <summary>
/// The texts of a language as written by translators. Each line has the form "key = text", and comment lines start with "#".
/// </summary>
internal sealed class TextFile
{
    private readonly string _path;
    private readonly Dictionary<string, int> _lines = [];
    private readonly OrderedDictionary<string, string> _texts = [];

    private TextFile(string path) => _path = path;

    public IReadOnlyDictionary<string, string> Texts => _texts;

    public static TextFile Read(string path)
    {
        var file = new TextFile(path);
        var number = 0;
        foreach (var line in File.ReadLines(path))
        {
            number++;
            if (line.Length == 0 || line[0] == '#')
            {
                continue;
            }

            if (line.Split('=', 2, StringSplitOptions.TrimEntries) is not [{ Length: > 0 } key, { Length: > 0 } text])
            {
                throw new AssetException(path, "a line is 'key = text'", number);
            }

            if (!file._texts.TryAdd(key, text))
            {
                throw new AssetException(path, $"'{key}' stands here for the second time", number);
            }

            file._lines[key] = number;
        }

        return file;
    }

    /// <summary>Throws an exception if the file does not contain exactly the given keys.</summary>
    public void DemandKeys(IReadOnlyCollection<string> keys)
    {
        if (keys.Except(_texts.Keys).FirstOrDefault() is { } missing)
        {
            throw new AssetException(_path, $"'{missing}' is missing");
        }

        if (_texts.Keys.Except(keys).FirstOrDefault() is { } unknown)
        {
            throw new AssetException(_path, $"'{unknown}' is not a text of the original", _lines[unknown]);
        }
    }
}
