using System.Text;

namespace Quenza.Core.JsonUtil;

/// <summary>Writes JSON token by token and inserts the commas.</summary>
public interface IJsonWriter
{
    void WriteNull();

    void Write(bool b);

    void Write(int i);

    void Write(long l);

    /// <summary>Writes a number with seven significant digits.</summary>
    void Write(float f);

    /// <summary>Writes a number with fifteen significant digits.</summary>
    void Write(double d);

    /// <summary>Writes a string, or JSON null if the string is null.</summary>
    void Write(string? str);

    /// <summary>Copies existing JSON without its white space. Throws for most errors in the JSON.</summary>
    /// <remarks>
    /// Inside an object, the text can also be a list of members without braces, such as <c>"a":1,"b":2</c>. Missing keys and closing
    /// brackets are not detected.
    /// </remarks>
    void WriteSerialized(string str);

    /// <inheritdoc cref="WriteSerialized(string)"/>
    /// <param name="validate">Whether to check the JSON and remove its white space. If false, the text is copied unchanged.</param>
    void WriteSerialized(StringBuilder sb, bool validate = true);

    void PutNull(string key);

    void Put(string key, bool b);

    void Put(string key, int i);

    void Put(string key, long l);

    void Put(string key, float f);

    void Put(string key, double d);

    void Put(string key, string? str);

    void PutSerialized(string key, string str);

    /// <param name="length">The expected number of elements, which writers may ignore.</param>
    void ArrayBegin(int length = 0);

    void ArrayEnd();

    /// <param name="length">The expected number of members, which writers may ignore.</param>
    void ObjectBegin(int length = 0);

    void ObjectEnd();

    /// <summary>Writes the name of the next member.</summary>
    void ObjectKey(string str);
}

/// <summary>The types of JSON values that contain other values.</summary>
public enum GroupType
{
    Array = 0,
    Object = 1,
}
