using System.Globalization;
using System.Text;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// A flat JSON object in the making, in pure ASCII. Every event becomes one on its way to the disk, which is too often for the general writer.
/// </summary>
internal readonly struct AsciiObject()
{
    private readonly StringBuilder _text = new("{", 512);

    public void Put(string key, string? text)
    {
        PutKey(key);
        if (text == null)
        {
            _text.Append("null");
            return;
        }

        _text.Append('"');
        foreach (var c in text)
        {
            switch (c)
            {
                case '"' or '\\':
                    _text.Append('\\').Append(c);
                    break;
                case >= ' ' and <= '~':
                    _text.Append(c);
                    break;
                default:
                    _text.Append(Escape(c));
                    break;
            }
        }

        _text.Append('"');
    }

    public void Put(string key, bool flag)
    {
        PutKey(key);
        _text.Append(flag ? "true" : "false");
    }

    public void Put(string key, int number)
    {
        PutKey(key);
        _text.Append(CultureInfo.InvariantCulture, $"{number}");
    }

    /// <summary>Closes the object, and gives it with what follows it.</summary>
    public string End(string following) => _text.Append('}').Append(following).ToString();

    private static string Escape(char c) => c switch
    {
        '\b' => "\\b",
        '\t' => "\\t",
        '\n' => "\\n",
        '\f' => "\\f",
        '\r' => "\\r",
        _ => string.Create(CultureInfo.InvariantCulture, $"\\u{(int)c:x4}"),
    };

    private void PutKey(string key)
    {
        if (_text.Length > 1)
        {
            _text.Append(',');
        }

        _text.Append('"').Append(key).Append("\":");
    }
}
